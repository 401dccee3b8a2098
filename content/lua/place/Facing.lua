-- How models stand on the flat maps: turned to a clock hour (12 up the screen, 3 right), then tilted towards the viewer.
Facing = {}

local TILT = 30

-- Returns the Euler angles of an hour, in degrees; half hours are allowed. A map that lies flat in a 3D scene has a tilt just short of 90.
function Facing.Euler(hour, degreesOfTilt)
  local turn, tilt = math.rad(hour * 30), math.rad(degreesOfTilt or TILT)
  local pitch = -math.asin(math.cos(turn) * math.sin(tilt))
  local yaw = math.atan2(math.sin(turn), math.cos(turn) * math.cos(tilt))
  local roll = -math.atan(math.sin(turn) * math.tan(tilt))
  return Vector3.New(math.deg(pitch), math.deg(yaw) % 360, math.deg(roll))
end

-- For maps that number directions by the hour: Facing.SetHours(F2Util.SetDirectionVector3)
function Facing.SetHours(setDirection)
  for hour = 1, 12 do setDirection(hour, Facing.Euler(hour)) end
end

-- The trail numbers eight directions counter-clockwise, from 1 up the screen.
function Facing.SetTrail(controller, tilt)
  for direction = 1, 8 do controller:SetDirectionVector3(direction, Facing.Euler(12 - (direction - 1) * 1.5, tilt)) end
end

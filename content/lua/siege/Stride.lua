-- Walking on the flat maps. The host sorts a soldier between the buildings only when a leg ends, so a way is walked in short legs.
Stride = {}

local LEG = 0.4 -- the length of a leg, in world units
local SPEED = 1.5 -- units a second, at which the feet of a soldier of these maps do not slide
local DETOURS = { 0, 30, 60, 90, 120 } -- degrees

-- Returns the distance on the ground, in horizontal world units. Cells are twice as wide as high, so y counts double.
function Stride.Distance(a, b) return math.sqrt((a.x - b.x) ^ 2 + (2 * (a.y - b.y)) ^ 2) end

-- Returns the end x, y of the walker's next leg towards the goal, and its seconds; nothing when the walker is there.
-- isFree(x, y) leads the walker round what stands in the way, always by the same side.
function Stride.Next(walker, goal, isFree)
  local dx, dy = goal.x - walker.x, goal.y - walker.y
  local length = math.sqrt(dx * dx + dy * dy)
  if length < 0.01 then return end
  if length <= LEG then return goal.x, goal.y, length / SPEED end
  for _, degrees in ipairs(DETOURS) do
    for _, side in ipairs(walker.side and { walker.side } or { 1, -1 }) do
      local angle = math.atan2(dy, dx) + side * math.rad(degrees)
      local x, y = walker.x + LEG * math.cos(angle), walker.y + LEG * math.sin(angle)
      if not isFree or isFree(x, y) then
        walker.side = degrees > 0 and side or nil
        return x, y, LEG / SPEED
      end
    end
  end
  return walker.x + dx * LEG / length, walker.y + dy * LEG / length, LEG / SPEED
end

-- Returns the nearest of the units that is ready to fight and within the range, or nil.
function Stride.Nearest(from, units, range)
  local found, least = nil, range or math.huge
  for _, unit in ipairs(units) do
    if unit.ready and Stride.Distance(from, unit) < least then found, least = unit, Stride.Distance(from, unit) end
  end
  return found
end

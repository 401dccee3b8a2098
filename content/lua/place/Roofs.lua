-- The home town's map knows cells only, and a roof lies over the cells behind its building. So the map's pointer events pass through here:
-- a press on the picture of something counts as one on its foot, until the pointer is let go.
Roofs = {}

-- An outline is as wide as `side` to the left and right from the foot up to the `eaves`, and narrows to `ridge` at its `top`.
local OUTLINES = {
  hall = { side = 1.85, eaves = 1.15, ridge = 0.15, top = 2.85 },
  camp = { side = 1.45, eaves = 1.2, ridge = 0.35, top = 2 },
  farm = { side = 1.2, eaves = 0.75, ridge = 0.1, top = 1.45 },
  tower = { side = 1.3, eaves = 1.55, ridge = 0.55, top = 2.45 },
  pine = { side = 0.4, eaves = 0.4, ridge = 0.05, top = 1.25 },
  blossom = { side = 0.55, eaves = 0.8, ridge = 0.25, top = 1.15 },
}
local BUBBLE_HEIGHT, BUBBLE_RADIUS = 1.7, 0.45 -- as prefab/building/buildingtitle2 shows it
local INTO_CELL = Vector3.New(0, -0.1, 0) -- the foot of a building of 2 x 2 cells is a corner of all four
local NO_SHIFT = Vector3.New(0, 0, 0)

local map, town
local overrides = BuildMapManager_LuaScript.New()
local shift = NO_SHIFT -- on the screen, from the press to the foot of what it hit
local pressedBubble -- the thing whose bubble the press hit

local function isOnPicture(thing, point)
  local outline, height = OUTLINES[thing.picture], point.y - thing.foot.y
  if height < 0 or height > outline.top then return false end
  local slope = math.max(0, height - outline.eaves) / (outline.top - outline.eaves)
  return math.abs(point.x - thing.foot.x) <= outline.side + (outline.ridge - outline.side) * slope
end

local function isOnBubble(thing, point)
  return thing.onBubble ~= nil and (point.x - thing.foot.x) ^ 2 + (point.y - thing.foot.y - BUBBLE_HEIGHT) ^ 2 <= BUBBLE_RADIUS ^ 2
end

local function frontmost(things, isOn, point)
  local found
  for _, thing in ipairs(things) do
    if isOn(thing, point) and (not found or thing.foot.y < found.foot.y) then found = thing end
  end
  return found
end

local function shiftToFoot(thing, position)
  local foot = map.sCamera:WorldToScreen(Vector3.New(thing.foot.x, thing.foot.y, 0) + INTO_CELL)
  return Vector3.New(foot.x - position.x, foot.y - position.y, 0)
end

-- Passes an event to the map's own handling, with the overrides off, or it would come back here.
local function passOn(event, position, ...)
  map:SetLuaScript(nil)
  map[event](map, position + shift, ...)
  map:SetLuaScript(overrides)
end

function overrides.OnPointerDown(position)
  local things, point = town.things(), map.sCamera:ScreenToWorld(position)
  pressedBubble = frontmost(things, isOnBubble, point)
  local pressed = pressedBubble or frontmost(things, isOnPicture, point)
  shift = pressed and shiftToFoot(pressed, position) or NO_SHIFT
  town.onPress(position + shift)
end

-- A real click has x == -1. A tap that a script makes names its cell and follows no press, so it never hits a bubble.
function overrides.OnPointerClick(position, _, x, y)
  if pressedBubble and x == -1 then return pressedBubble.onBubble() end
  passOn("OnPointerClick", position, nil, x, y)
end

for _, event in ipairs { "OnPointerDragBegin", "OnPointerDrag", "OnPointerDragEnd" } do
  overrides[event] = function(position) passOn(event, position) end
end

-- things() lists what stands there: { picture, foot }, with the function onBubble if it has a bubble to tap.
-- onPress(position) gets the screen position at which a press counts.
function Roofs.Start(townMap, things, onPress)
  map = townMap
  town = { things = things, onPress = onPress }
  map:SetLuaScript(overrides)
end

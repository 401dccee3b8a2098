-- Ways round what a figure cannot cross, for maps whose host walks straight from point to point.
Ways = {}

local CHECK_EVERY = 16 -- map units between the points at which a straight way is checked
local SEARCH_STEP, SEARCH_RINGS = 16, 40 -- how far from a blocked target a free point is looked for

local function distance(a, b) return math.sqrt((a.x - b.x) ^ 2 + (a.y - b.y) ^ 2) end

local function isOpen(from, to, isFree)
  local steps = math.ceil(distance(from, to) / CHECK_EVERY)
  for i = 1, steps do
    local part = i / steps
    if not isFree(from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part) then return false end
  end
  return true
end

-- Returns the point itself, or the free point nearest to it.
function Ways.Nearest(point, isFree)
  if isFree(point.x, point.y) then return point end
  for ring = 1, SEARCH_RINGS do
    for i = 0, 15 do
      local angle = i * math.pi / 8
      local x, y = point.x + ring * SEARCH_STEP * math.cos(angle), point.y + ring * SEARCH_STEP * math.sin(angle)
      if isFree(x, y) then return { x = x, y = y } end
    end
  end
  return point
end

-- Returns the points of the shortest way, without its start; nil when there is none. The way turns only at the corners, which are points
-- beside the obstacles.
function Ways.Find(from, to, corners, isFree)
  if isOpen(from, to, isFree) then return { to } end
  local reached, waiting = { [from] = 0 }, { from, to, unpack(corners) }
  local before = {}
  while true do
    local nearest
    for i, point in ipairs(waiting) do
      if reached[point] and (not nearest or reached[point] < reached[waiting[nearest]]) then nearest = i end
    end
    if not nearest then return nil end
    local point = table.remove(waiting, nearest)
    if point == to then break end
    for _, other in ipairs(waiting) do
      local length = reached[point] + distance(point, other)
      if length < (reached[other] or math.huge) and isOpen(point, other, isFree) then reached[other], before[other] = length, point end
    end
  end
  local way = {}
  while to ~= from do
    table.insert(way, 1, to)
    to = before[to]
  end
  return way
end

-- The strategic map: towns with their titles, and the army of Yanhui Pass on the march. The script plays the server's part too.
WorldPlace = Place.New { title = "天下", hint = "拖动查看四方，滚轮缩放，点击城池出兵", kind = 3 }

-- The map is nine times the same piece. The player stays on the middle one, whose cells begin here; clouds cover the others.
local MIDDLE_PIECE, ORIGIN = 4, 60
local TOWN_LAYER, ARMY = 1, 10 -- ARMY + 1 is the line of the first leg
local MARCH_MS, A_DAY = 15000, 24 * 3600 * 1000

-- x and y count within the piece; height is that of the picture above its cell.
-- land counts the countries between the rivers, from the west.
local TOWNS = {
  { key = "yanhui", name = "雁回关", x = 28, y = 32, land = 1, picture = "town", height = 1.9, side = "own", text = "我军根本之地，城高粮足。" },
  { key = "heishi", name = "黑石寨", x = 32, y = 28, land = 2, picture = "fort", height = 1.9, side = "foe", text = "顾岩据险而守，屡犯边境。" },
  { key = "yunzhong", name = "云中城", x = 35, y = 14, land = 2, picture = "fort", height = 1.9, side = "foe", text = "北地雄城，黑石寨的靠山。" },
  { key = "luoxia", name = "落霞镇", x = 20, y = 46, land = 1, picture = "village", height = 1.3, side = "own", text = "沃野十里，雁回关的粮仓。" },
  { key = "qingxi", name = "青溪村", x = 19, y = 25, land = 1, picture = "village", height = 1.3, side = "free", text = "山间小村，尚未归附。" },
  { key = "baima", name = "白马驿", x = 52, y = 36, land = 3, picture = "village", height = 1.3, side = "free", text = "官道上的驿站，商旅不绝。" },
  { key = "langya", name = "狼牙营", x = 43, y = 24, land = 2, picture = "camp", height = 1.4, side = "foe", text = "黑石寨的援军驻扎于此。" },
  { key = "xiling", name = "西岭营", x = 9, y = 38, land = 1, picture = "camp", height = 1.4, side = "foe", text = "一股流寇，扼守西去的官道。" },
}
local HOME, FORT = TOWNS[1], TOWNS[2]
local BRIDGES = { { x = 30, y = 30 }, { x = 46, y = 30 } } -- from each land to the next

local map
local titles -- by the town's id
local march -- while the army is out: { army, trails, way = the bridges and the goal, leg, land, pace = milliseconds for a unit }
local isFollowed = false -- whether the view follows the army, also when that turns
local centre -- "x,y" within the piece

local function keyOf(town) return map:PosToKey(ORIGIN + town.x, ORIGIN + town.y) end

local function positionOf(x, y)
  local mapX, mapY = map:GridToWorldPos(ORIGIN + x, ORIGIN + y)
  return Vector3.New(mapX, mapY, 0)
end

local function now() return math.floor(Time.time * 1000) end

-- From afar the towns and the army grow, and the titles grow more, so that they can still be read.
local function fitToZoom(z)
  local distance = z / map.defaultMapScale
  local size = math.max(1, distance) ^ 0.5
  for id in ipairs(TOWNS) do
    map:GetLayerObj(id, TOWN_LAYER).Transform.LocalScale = Vector3.New(size, size, 1)
    titles[id]:SetSize(distance ^ 0.85 / size)
  end
  if march then march.army.Transform.LocalScale = Vector3.New(size, size, 1) end
end

local function newPart(name)
  return kq.res.AssetLoader2.Instance:LoadUI("prefab/slg/army.vaskel", name, GameObject)
end

-- The cell and land of the army, or of the town that it leaves.
local function startOfMarch()
  if not march then return HOME end
  local at = map.root:InverseTransformPoint(march.army.Transform.Position)
  local x, y = map:WorldToGridPos(at.x, at.y)
  return { x = x - ORIGIN, y = y - ORIGIN, land = march.land }
end

-- An army marches straight, so it is led over the bridges. Each stop has the land behind it.
local function findWay(from, to)
  local way = {}
  for land = from.land, to.land - 1 do table.insert(way, { x = BRIDGES[land].x, y = BRIDGES[land].y, land = land + 1 }) end
  for land = from.land - 1, to.land, -1 do table.insert(way, { x = BRIDGES[land].x, y = BRIDGES[land].y, land = land }) end
  table.insert(way, to)
  return way
end

local function wayBetween(from, to) return positionOf(to.x, to.y) - positionOf(from.x, from.y) end

local function distance(from, to)
  local way = wayBetween(from, to)
  return math.sqrt(way.x ^ 2 + way.y ^ 2)
end

-- Turns lancers and footprints in the direction of the march.
local function face(way, footprints)
  local clockwise = math.deg(math.atan2(way.x, way.y))
  footprints.Transform.LocalEulerAngles = Vector3.New(0, 0, -clockwise)
  local clip = "move" .. 1 + math.floor(math.abs(clockwise) / 45 + 0.5)
  for _, lancer in ipairs(march.army:GetComponentsInChildren(F2Animation)) do
    lancer:PlayByAniName(clip, true, false, 0, clockwise > 0 and 2 or 1, 1)
  end
end

-- The arrows of a leg, on which nobody marches yet.
local function newLine(leg, from, to, milliseconds)
  local info = SLG.MarchLineInfo.New()
  info.lineId, info.texture2d = ARMY + leg, WorldPlace.arrows
  info.fromX, info.fromY, info.toX, info.toY = ORIGIN + from.x, ORIGIN + from.y, ORIGIN + to.x, ORIGIN + to.y
  info.startTime, info.serverTime, info.endTime = now(), now(), now() + milliseconds
  return info
end

local function endMarch()
  if not march then return end
  for leg in ipairs(march.way) do map:RemoveMarchLine(ARMY + leg) end
  GameObject.Destroy(march.army)
  for _, footprints in ipairs(march.trails) do GameObject.Destroy(footprints) end
  march = nil
end

local function followLine()
  map:StopMarchLineMoveCenter()
  map:StartMarchLineMoveCenter(ARMY + march.leg)
end

local onStop

local function startNextLeg(from)
  march.leg = march.leg + 1
  local stop, footprints = march.way[march.leg], newPart("footprints")
  table.insert(march.trails, footprints)
  footprints.Transform:SetParent(map.marchLineParent, false)
  face(wayBetween(from, stop), footprints)

  map:RemoveMarchLine(ARMY + march.leg) -- the one that has shown this leg so far
  local info = newLine(march.leg, from, stop, math.ceil(march.pace * distance(from, stop)))
  info.marchObj, info.callback = march.army, onStop
  info:SetFootMarkObj(footprints, 60, 30, 0)
  map:AddMarchLine(info)
  if isFollowed then followLine() end
end

local function startMarch(from, to)
  endMarch()
  march = { army = newPart("army"), trails = {}, way = findWay(from, to), leg = 0, land = from.land }
  local length, last = 0, from
  for leg, stop in ipairs(march.way) do
    map:AddMarchLine(newLine(leg, last, stop, A_DAY))
    length, last = length + distance(last, stop), stop
  end
  march.pace = MARCH_MS / math.max(length, 0.01)
  startNextLeg(from)
  fitToZoom(map.sCamera.Transform.LocalPosition.z)
  PlaceHud.SetHint("大军正开往" .. to.name)
end

function onStop()
  local stop = march.way[march.leg]
  march.land = stop.land
  if march.way[march.leg + 1] then return startNextLeg(stop) end
  if stop == HOME then
    endMarch()
    PlaceHud.SetHint("大军已回到" .. HOME.name)
  else
    startMarch(stop, HOME)
    PlaceHud.SetHint("大军抵达" .. stop.name .. "，正在班师")
  end
end

local function stopFollowing()
  isFollowed = false
  map:StopMarchLineMoveCenter()
end

local function lookAt(town)
  stopFollowing()
  map:MoveMapToPointWithTween(keyOf(town), nil)
end

local function offerChoices(town)
  map:SetSelectPos(-1)
  local buttons = { { "进城", function() Place.Go("home") end } }
  if town ~= HOME then
    buttons = {
      { "出兵", function() startMarch(startOfMarch(), town) end },
      { "查看", function() lookAt(town) end, color = "jade" },
    }
  end
  if town == FORT then table.insert(buttons, { "攻城", function() Place.Go("fort") end }) end
  Place.Choose { title = town.name, text = town.text, buttons = buttons }
end

local function onClick(x, y)
  x, y = x - ORIGIN, y - ORIGIN
  for _, town in ipairs(TOWNS) do
    if math.abs(town.x - x) <= 1 and math.abs(town.y - y) <= 1 then return offerChoices(town) end
  end
  PlaceHud.SetHint(string.format("野地（%d，%d）", x, y))
end

local function onTitle(id, _, isShown, title)
  titles[id] = title
  if isShown then title:Show(TOWNS[id], offerChoices) end
end

local function followArmy()
  if not march then return PlaceHud.SetHint("大军尚在城中") end
  isFollowed = true
  followLine()
end

WorldPlace.buttons = { { "回城", function() lookAt(HOME) end, color = "jade" }, { "跟随大军", followArmy } }

local function startMap()
  local clouded = {}
  for piece = 0, 8 do
    map:AddMapName("tianxia")
    clouded[piece + 1] = piece ~= MIDDLE_PIECE
  end
  map.showCloudIndexs = clouded
  map:Init("tianxia")
  map:SetBianJiePos(MIDDLE_PIECE)
  map:SetSelectPos(-1)
  -- the backdrop is two repeats of its texture wide and high
  WorldPlace.backdrop.Mesh = Place.Quad(Vector3.New(map.xxx, 0, 0), Vector3.New(0, map.yyy, 0), -1, 1)
end

function WorldPlace.Enter()
  map, titles, isFollowed = WorldPlace.map, {}, false
  startMap()
  map:SetMoveCallback(function(x, y) centre = x - ORIGIN .. "," .. y - ORIGIN end)
  map:SetClickCallback(onClick)
  map:SetTitleConfig(nil, onTitle)
  map:SetScaleChangeTriggerFunc(fitToZoom)
  map.onBeginDragCall = stopFollowing
  map:SetCenter(ORIGIN + 30, ORIGIN + 30)

  map:AddObjLayer(TOWN_LAYER, "towns,6000,1,0,0,prefab/slg/TownTitle")
  for id, town in ipairs(TOWNS) do map:AddObj(id, TOWN_LAYER, keyOf(town), town.picture) end
  startMarch(HOME, FORT)
  PlaceHud.SetHint(WorldPlace.hint)
end

function WorldPlace.Leave()
  endMarch()
  map:Release()
  map, titles = nil, nil
end

function WorldPlace.Centre() return centre end

-- Returns the screen point of "march", of a cell such as "30,30", of a town's key, or of a town's key with ".title".
function WorldPlace.Screen(what)
  if what == "march" then return march and Place.Project(map.sCamera, march.army.Transform.Position) end
  local x, y = Place.Cell(what)
  for id, town in ipairs(TOWNS) do
    if what == town.key then x, y = town.x, town.y end
    if what == town.key .. ".title" then return Place.Project(map.sCamera, titles[id].plate.Transform.Position) end
  end
  return x and Place.Project(map.sCamera, map.root:TransformPoint(positionOf(x, y)))
end

-- The strategic map: towns with their titles, and the army of Yanhui Pass on the march. The script plays the server's part too.
WorldPlace = Place.New { title = "天下", hint = "拖动查看四方，滚轮缩放，点击城池出兵", kind = 3 }

-- The map is nine times the same piece. The player stays on the middle one, whose cells begin here; clouds cover the others.
local MIDDLE_PIECE, ORIGIN = 4, 60
local TOWN_LAYER, ARMY = 1, 1
local MARCH_MS = 15000

-- x and y count within the piece; height is that of the picture above its cell.
-- An army marches straight: the first two towns lie so that it takes the bridge at 30,30.
local TOWNS = {
  { key = "yanhui", name = "雁回关", x = 28, y = 32, picture = "town", height = 1.9, side = "own", text = "我军根本之地，城高粮足。" },
  { key = "heishi", name = "黑石寨", x = 32, y = 28, picture = "fort", height = 1.9, side = "foe", text = "顾岩据险而守，屡犯边境。" },
  { key = "yunzhong", name = "云中城", x = 35, y = 14, picture = "fort", height = 1.9, side = "foe", text = "北地雄城，黑石寨的靠山。" },
  { key = "luoxia", name = "落霞镇", x = 20, y = 46, picture = "village", height = 1.3, side = "own", text = "沃野十里，雁回关的粮仓。" },
  { key = "qingxi", name = "青溪村", x = 19, y = 25, picture = "village", height = 1.3, side = "free", text = "山间小村，尚未归附。" },
  { key = "baima", name = "白马驿", x = 52, y = 36, picture = "village", height = 1.3, side = "free", text = "官道上的驿站，商旅不绝。" },
  { key = "langya", name = "狼牙营", x = 43, y = 24, picture = "camp", height = 1.4, side = "foe", text = "黑石寨的援军驻扎于此。" },
  { key = "xiling", name = "西岭营", x = 9, y = 38, picture = "camp", height = 1.4, side = "foe", text = "一股流寇，扼守西去的官道。" },
}
local HOME, FORT = TOWNS[1], TOWNS[2]

local map
local titles -- by the town's id
local march -- { to, army, footprints } while the army is out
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

-- The cell of the army, or of the town that it leaves.
local function startOfMarch()
  if not march then return HOME end
  local at = map.root:InverseTransformPoint(march.army.Transform.Position)
  local x, y = map:WorldToGridPos(at.x, at.y)
  return { x = x - ORIGIN, y = y - ORIGIN }
end

-- Turns lancers and footprints in the direction of the march.
local function face(way)
  local clockwise = math.deg(math.atan2(way.x, way.y))
  march.footprints.Transform.LocalEulerAngles = Vector3.New(0, 0, -clockwise)
  local clip = "move" .. 1 + math.floor(math.abs(clockwise) / 45 + 0.5)
  for _, lancer in ipairs(march.army:GetComponentsInChildren(F2Animation)) do
    lancer:PlayByAniName(clip, true, false, 0, clockwise > 0 and 2 or 1, 1)
  end
end

local function endMarch()
  if not march then return end
  map:RemoveMarchLine(ARMY)
  GameObject.Destroy(march.army)
  GameObject.Destroy(march.footprints)
  march = nil
end

local startMarch

local function onArrived()
  local reached = march.to
  endMarch()
  if reached == HOME then
    PlaceHud.SetHint("大军已回到" .. HOME.name)
  else
    startMarch(reached, HOME)
    PlaceHud.SetHint("大军抵达" .. reached.name .. "，正在班师")
  end
end

function startMarch(from, to)
  endMarch()
  march = { to = to, army = newPart("army"), footprints = newPart("footprints") }
  local info = SLG.MarchLineInfo.New()
  info.lineId, info.marchObj, info.callback, info.texture2d = ARMY, march.army, onArrived, WorldPlace.arrows
  info.fromX, info.fromY, info.toX, info.toY = ORIGIN + from.x, ORIGIN + from.y, ORIGIN + to.x, ORIGIN + to.y
  info.startTime, info.serverTime, info.endTime = now(), now(), now() + MARCH_MS
  info:SetFootMarkObj(march.footprints, 60, 30, 0)
  march.footprints.Transform:SetParent(map.marchLineParent, false)
  map:AddMarchLine(info)
  face(positionOf(to.x, to.y) - positionOf(from.x, from.y))
  fitToZoom(map.sCamera.Transform.LocalPosition.z)
  PlaceHud.SetHint("大军正开往" .. to.name)
end

local function offerChoices(town)
  map:SetSelectPos(-1)
  local buttons = { { "进城", function() Place.Go("home") end } }
  if town ~= HOME then
    buttons = {
      { "出兵", function() startMarch(startOfMarch(), town) end },
      { "查看", function() map:MoveMapToPointWithTween(keyOf(town), nil) end, color = "jade" },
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

local function stopFollowing() map:StopMarchLineMoveCenter() end

local function goHome()
  stopFollowing()
  map:MoveMapToPointWithTween(keyOf(HOME), nil)
end

local function followArmy()
  if not march then return PlaceHud.SetHint("大军尚在城中") end
  map:StartMarchLineMoveCenter(ARMY)
end

WorldPlace.buttons = { { "回城", goHome, color = "jade" }, { "跟随大军", followArmy } }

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
  map, titles = WorldPlace.map, {}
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

-- The campaign map: the lord walks from city to city, and wins or razes the bandits' territories.
CampaignPlace = Place.New { title = "天下征途", hint = "点击地面行走，点击敌寨征讨", kind = 4 }
local this = CampaignPlace

local PANEL = "place/Campaign"
local MAIN, FAMOUS = BigMapItemManager.PrefabType.Main, BigMapItemManager.PrefabType.Famous
local FOE, OWN = 1, 2 -- the colours of a territory
local CELL_PAUSE = 0.08
local BEFORE_GATE = { x = -60, y = -130 }
local RIVER = { { -216, 1104 }, { -116, 724 }, { -276, 384 }, { -206, -36 }, { -36, -376 }, { -156, -726 }, { -56, -1116 } } -- from the north
local WEST_END, EAST_END = { -305, -89 }, { -107, 9 } -- of the bridge

-- sprites of slg/city: the marker's picture, and the ending of its plate and of its dot on the small map
local LOOKS = { own = { picture = "town", side = "own" }, foe = { picture = "fort", side = "foe" }, razed = { picture = "ruin", side = "free" } }

-- Makes a city's row. The host needs every text field to be there, so the unused ones are empty.
local function city(id, name, kind, x, y)
  return {
    id = id, name = name, x = x, y = y, cityType = kind, cityPos = x .. "," .. y, cellPosX = x, cellPosY = y, mapId = 1, subZoneId = 1,
    subZonePos = "", cityNameBgPos = "", cityNamePos = "", param1 = "", param2 = "", imgName = "",
    road1Pos = "", road2Pos = "", road3Pos = "", road4Pos = "",
  }
end

local CITIES = { city(1, "雁回关", MAIN, -620, -180), city(3, "黑石寨", FAMOUS, 330, 120), city(4, "狼牙营", FAMOUS, 900, -480) }
local MAP = {
  mapId = 1,
  mapIndex = 1,
  mapCfg = {
    id = 1, name = "塞北", image = "map1", width = 3072, height = 2048, row = 2, column = 3, gotoDir = "", description = "",
    initRatio = 1100, minRatio = 400, maxRatio = 1800, speed = 260, modelsize = 85,
  },
  mapSortCfg = { id = 1, cityId = 1, ptChapterSort = "", jyChapterSort = "", fightSort = "" },
  cityCfg = CITIES,
}

-- The conquests last as long as the game runs. taken: a key of LOOKS, by city.
Conquests = rawget(_G, "Conquests") or { attackList = {}, hideList = {}, taken = {} }

local cityOf -- the city row that each marker has shown last

local function setSprite(part, name) LuaUtil.SetImage(part.GameObject:GetComponent(Image), "slg/city", name) end

local function showOwner(row)
  local look = LOOKS[Conquests.taken[row.id] or (row.cityType == MAIN and "own" or "foe")]
  setSprite(Campaign.Dot(row), "dot_" .. look.side)
  for marker, shown in pairs(cityOf) do
    if shown.id == row.id then
      setSprite(marker.Transform:Find("Picture"), look.picture)
      setSprite(marker.Transform:Find("Plate"), "plate_" .. look.side)
    end
  end
end

local function inWorld(x, y) return this.map.Background.Transform:TransformPoint(Vector3.New(x, y, 0)) end

local function win(row)
  Conquests.taken[row.id] = "own"
  showOwner(row)
  table.insert(Conquests.attackList, row.id)
  this.items:PlayFamousChangeColor(row.id, CELL_PAUSE, FOE, OWN)
  PlaceHud.SetHint(row.name .. "已归顺")
end

local function raze(row)
  Conquests.taken[row.id] = "razed"
  showOwner(row)
  table.insert(Conquests.hideList, row.id)
  this.items:PlayFamousEffect(row.id, CELL_PAUSE, function() PlaceHud.SetHint(row.name .. "的地盘已扫平") end)
end

local function arriveAt(row)
  if row.cityType == MAIN then return PlaceHud.SetHint("回到了" .. row.name) end
  if Conquests.taken[row.id] then return PlaceHud.SetHint(row.name .. "已经平定") end
  Place.Choose {
    title = row.name,
    text = "寨门紧闭，贼众已无斗志。主公意下如何？",
    buttons = { { "招降", function() win(row) end }, { "扫荡", function() raze(row) end } },
  }
end

local function isWest(x, y)
  for i = 2, #RIVER do
    local from, to = RIVER[i - 1], RIVER[i]
    if y >= to[2] then return x < from[1] + (to[1] - from[1]) * (from[2] - y) / (from[2] - to[2]) end
  end
end

-- Walks the lord to a point. The host knows only straight ways, so he is led over the bridge when the river lies between.
local function walk(x, y, arrived)
  local map, from = this.map, this.Lord()
  local function last() map:WalkRoleToPosByLua(x, y, true, arrived) end
  local startsWest = from and isWest(Place.Cell(from))
  if not from or startsWest == isWest(x, y) then return last() end
  local near, far = WEST_END, EAST_END
  if not startsWest then near, far = far, near end
  map:WalkRoleToPosByLua(near[1], near[2], true, function() map:WalkRoleToPosByLua(far[1], far[2], true, last) end)
end

-- A tap on the ground. The answer keeps the host from walking straight there.
local function onGroundTap(x, y)
  walk(x, y)
  return true
end

-- A marker comes from the pool, and may have been another city's.
local function fillMarker(marker, row)
  marker:GetComponentInChildren(Text).text = row.name
  cityOf[marker] = row
  showOwner(row)
  local click = marker:GetComponent(Button).OnClick
  click:RemoveAllListeners()
  click:AddListener(function()
    walk(row.x + BEFORE_GATE.x, row.y + BEFORE_GATE.y, function() arriveAt(row) end)
  end)
end

local function register()
  local items, kinds = this.items, BigmapItem.ItemType
  items:PreLoadPrefab(BigMapItemManager.PrefabType.Map, Campaign.piece)
  items:PreLoadPrefab(MAIN, Campaign.town)
  items:PreLoadPrefab(FAMOUS, Campaign.fort)
  for _, kind in ipairs { kinds.Map, kinds.City, kinds.Effect } do
    items:PreLoadStartLuaFunc(kind, nil)
    items:PreLoadOverLuaFunc(kind, kind == kinds.City and fillMarker or nil)
  end
end

function this.Look(row) this.map:TweenToPos(inWorld(row.x, row.y), nil) end

function this.Enter()
  cityOf = {}
  UI.Show(PANEL, CITIES)
  LuaMessenger.AddListener("SMALL_MAP_MOVE", Campaign.ShowView)
  LuaMessenger.AddListener("BIG_MAP_RPG_ROLE_MOVE", onGroundTap)
  kq.bigmap.BigMapData.Instance:InitMapData(MAP)
  register()
  this.items:LoadAll()
  this.items:InitAllCells(Conquests)
  this.items:Init()
  for _, row in ipairs(CITIES) do showOwner(row) end

  this.map:WalkRoleToPosByLua(-330, -150, false, nil)
  this.map:LoadRole(Player.Model(), 1)
  this.map:LoadIdleRole(Player.Model() .. "_idle", 1)
  this.map:toPos(inWorld(-90, 10))
end

function this.IsReady() return this.Lord() ~= nil and Campaign.IsReady() end

function this.Leave()
  LuaMessenger.RemoveListener("SMALL_MAP_MOVE", Campaign.ShowView)
  LuaMessenger.RemoveListener("BIG_MAP_RPG_ROLE_MOVE", onGroundTap)
end

-- Where the lord stands or walks, as "x,y" of the map.
function this.Lord()
  local figure = this.map.RpgRoot:GetComponentInChildren(F2Animation)
  local at = figure and figure.Transform.LocalPosition
  return at and string.format("%.0f,%.0f", at.x, at.y)
end

-- Returns a screen point: "3" is that city, "lord" the figure, "-100,50" a point of the map.
function this.Screen(what)
  local x, y = Place.Cell(what == "lord" and this.Lord() or what)
  for _, row in ipairs(CITIES) do
    if tostring(row.id) == what then x, y = row.x, row.y end
  end
  return x and Place.Project(this.map.Cam, inWorld(x, y))
end

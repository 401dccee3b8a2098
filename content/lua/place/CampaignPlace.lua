-- The campaign map: the lord walks from city to city, and wins or razes the bandits' territories.
require "place/Ways"

CampaignPlace = Place.New { title = "天下征途", hint = "点击地面行走，点击敌寨征讨", kind = 4 }
local this = CampaignPlace

local PANEL = "place/Campaign"
local MAIN, FAMOUS = BigMapItemManager.PrefabType.Main, BigMapItemManager.PrefabType.Famous
local FOE, OWN = 1, 2 -- the colours of a territory
local CELL_PAUSE = 0.08
local BEFORE_GATE = { x = -60, y = -130 }
-- The river curves past these points, from the north, as the land's picture draws it.
local RIVER = { { -216, 1104 }, { -116, 724 }, { -276, 384 }, { -206, -36 }, { -36, -376 }, { -156, -726 }, { -56, -1116 } }
local SHORE, BRIDGE_SIDE = 85, 22 -- how near the lord comes to the middle of river and bridge, without wetting his feet
local WEST_END, EAST_END = { x = -305, y = -89 }, { x = -107, y = 9 } -- of the bridge
local CITY_WIDTH, CITY_HEIGHT = 190, 115 -- half the size of the oval that the lord walks round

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

-- Returns the x of the river's middle. Between the middles of its sides, the line of points bends towards each point.
local function riverAt(y)
  for i = 2, #RIVER - 1 do
    local north, bend, south = RIVER[i - 1], RIVER[i], RIVER[i + 1]
    local from = i == 2 and north or { (north[1] + bend[1]) / 2, (north[2] + bend[2]) / 2 }
    local to = i == #RIVER - 1 and south or { (bend[1] + south[1]) / 2, (bend[2] + south[2]) / 2 }
    if y >= to[2] then
      -- y = from + 2 t (bend - from) + t^2 (from - 2 bend + to)
      local a, b, c = from[2] - 2 * bend[2] + to[2], bend[2] - from[2], from[2] - y
      local t = c / (-b + math.sqrt(math.max(0, b * b - a * c)))
      return from[1] + 2 * t * (bend[1] - from[1]) + t * t * (from[1] - 2 * bend[1] + to[1])
    end
  end
  return RIVER[#RIVER][1]
end

local function isOnBridge(x, y)
  local part = (x - WEST_END.x) / (EAST_END.x - WEST_END.x)
  return part >= 0 and part <= 1 and math.abs(y - WEST_END.y - part * (EAST_END.y - WEST_END.y)) <= BRIDGE_SIDE
end

local function isFree(x, y)
  if math.abs(x - riverAt(y)) < SHORE and not isOnBridge(x, y) then return false end
  for _, row in ipairs(CITIES) do
    if ((x - row.x) / CITY_WIDTH) ^ 2 + ((y - row.y) / CITY_HEIGHT) ^ 2 < 1 then return false end
  end
  return true
end

-- Returns the points at which a way may turn: the bridge's ends, and points along the shores and around the cities.
local function findCorners()
  local corners = { WEST_END, EAST_END }
  local function add(x, y)
    if isFree(x, y) then table.insert(corners, { x = x, y = y }) end
  end
  for y = -1000, 1000, 100 do
    add(riverAt(y) - SHORE - 5, y)
    add(riverAt(y) + SHORE + 5, y)
  end
  for _, row in ipairs(CITIES) do
    for angle = 0, 315, 45 do
      add(row.x + 1.1 * CITY_WIDTH * math.cos(math.rad(angle)), row.y + 1.1 * CITY_HEIGHT * math.sin(math.rad(angle)))
    end
  end
  return corners
end

local function isInView(point)
  local at = this.map.Cam:WorldToViewport(inWorld(point.x, point.y))
  return at.x >= 0 and at.x <= 1 and at.y >= 0 and at.y <= 1
end

-- Walks the lord to the point, or as near as he can stand. The host knows only straight ways, so he is led from corner to corner; what lies
-- out of sight takes no time.
local function walk(x, y, arrived)
  local fromX, fromY = Place.Cell(this.Lord() or "")
  local from, target = { x = fromX, y = fromY }, Ways.Nearest({ x = x, y = y }, isFree)
  local way = fromX and Ways.Find(from, target, this.corners, isFree) or { target }
  local function go(leg)
    if leg == #way then return this.map:WalkRoleToPosByLua(target.x, target.y, true, arrived) end
    local isSeen = isInView(way[leg]) or isInView(way[leg - 1] or from)
    this.map:WalkRoleToPosByLua(way[leg].x, way[leg].y, isSeen, function() go(leg + 1) end)
  end
  go(1)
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
  cityOf, this.corners = {}, findCorners()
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

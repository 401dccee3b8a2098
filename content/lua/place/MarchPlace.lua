-- The hexagonal map: the lord's team walks where the player taps. This script also plays the server, which confirms every step.
March = {}
local TEAM, NAME_PLATE = 1, 1
local HOME = { x = 32, y = 32 }
local BACKDROP_HALF = 2048 -- the view scrolls the texture as for a backdrop of 4096 units a side

-- the sights by id; a town blocks the ring around its cell, everything else its own cell
local SIGHTS = {
  [2] = { name = "雁回关", side = "own", x = 29, y = 31, sprite = "castle", town = 1, below = 72 },
  [3] = { name = "望楼", side = "free", x = 35, y = 30, sprite = "tower", below = 40 },
  [4] = { name = "黑石寨", side = "foe", x = 40, y = 33, sprite = "fort", town = 1, below = 72 },
  [5] = { name = "顾岩", side = "foe", x = 35, y = 34, model = "gu_yan", below = 42 },
}

local at -- the cell that the server has confirmed
local lord, lordShade -- transforms; the first is nil until the model has come

MarchPlace = Place.New {
  title = "关外行军",
  hint = "点击空地行军，拖动查看地图",
  buttons = {
    { "寻找队伍", function() MarchPlace.map:MoveTo(at.x, at.y) end, color = "jade" },
    { "停止", function() MarchPlace.map:StopWalk() end },
  },
}
local this = MarchPlace

function March.team() return at.x .. "," .. at.y end

local function confirm(team, x, y)
  this.map:MoveTeam(team, at.x, at.y, x, y, true, true)
  at = { x = x, y = y }
end

local function walkTo(x, y)
  local before = March.team()
  if this.map:PrepareWalk(TEAM, at.x, at.y, x, y) > 0 then
    this.map:StartWalk()
  elseif March.team() == before and before ~= x .. "," .. y then
    MessageBox.ShowLableTips("此路不通")
  end
end

local function fillTitle(id, _, shown, title)
  if not shown then return end
  if id == TEAM then return title:Show(Chat.Plain(Player.name), "own") end
  title:Show(SIGHTS[id].name, SIGHTS[id].side)
end

local function centreOf(x, y) return Vector3.New((x + y % 2 * 0.5) * 220.544, 0, -192 * y) end

-- A shade cannot be part of its model: the view tilts models, and the camera would see only its edge.
local function addShade(cell)
  local shade = GameObject.Instantiate(this.shade, this.map.mapLayer.Transform, false)
  shade.Transform.LocalPosition = centreOf(cell.x, cell.y)
  shade:SetActive(true)
  return shade.Transform
end

-- Returns nil until the model has come.
local function findModel(name)
  local layer = this.map.mapLayer.Transform
  for i = 0, layer.ChildCount - 1 do
    if layer:GetChild(i).Name:find(name, 1, true) then return layer:GetChild(i) end
  end
end

local function followLord()
  lord = lord or findModel(Player.Model())
  if lord then lordShade.LocalPosition = lord.LocalPosition end
end

function this.Enter()
  local map = this.map
  at = HOME
  this.backdrop.Mesh = Place.Quad(Vector3.New(BACKDROP_HALF, 0, 0), Vector3.New(0, 0, BACKDROP_HALF), 0, 1)
  map:SetImageConfig(1, 256)
  map:SetTitleConfig(GameObject.Find("/BloodRoot").Transform, fillTitle)
  map:AddTitlePrefab(NAME_PLATE, "prefab/slg/HexTitle")
  map:SetClickCallback(walkTo)
  map:SetSendMoveCallback(confirm)
  for id, sight in pairs(SIGHTS) do
    if sight.model then
      map:ShowModel(id, NAME_PLATE, sight.model, sight.x, sight.y, 0, -sight.below)
      addShade(sight)
    else
      map:ShowCity(id, NAME_PLATE, sight.sprite, sight.x, sight.y, 512, sight.town or 0, -sight.below)
    end
  end
  map:MoveOrCreateTeam(TEAM, Player.Model(), at.x, at.y, 1, -38, 1, NAME_PLATE)
  map:Init(at.x, at.y)
  lord = nil
  lordShade = addShade(at)
  LateUpdateBeat:Add(followLord)
end

function this.IsReady()
  for _, sight in pairs(SIGHTS) do
    if sight.model and not findModel(sight.model) then return false end
  end
  return lord ~= nil
end

function this.Leave() LateUpdateBeat:Remove(followLord) end

function this.Screen(what)
  local centre = centreOf(Place.Cell(what))
  return Place.Project(this.map.mapCamera, this.map.mapLayer.Transform:TransformPoint(centre))
end

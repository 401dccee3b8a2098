-- The mountain trail: the player rides where they tap, to a chest and to a hermit who talks.
TrailPlace = Place.New { title = "雁回山道", hint = "点击地面前行，按住可连续引路", kind = 7 }
local this = TrailPlace

-- hw: the pixels of the backdrop, whose 3 x 2 pieces of 512 the host lays over each other by one
local MAP = { resid = "trail", lengthw = "3,2", hw = "1534,1023", dataid = "trail" }
local PLAYER_ID, PLAYER_TYPE, SPEED, START = 1, 1, 2, { x = 3, y = 8 }
local CHEST_KIND, RESTING_KIND, HERMIT, TREASURE = 7, 9, 301, 7

local hero, chest, hermit
local mounted
local chestOpened = false

local function openLid(seconds)
  Tween.RotateLocal(chest.Transform:Find("BaoXiang/Lid"), Vector3.New(-100, 0, 0), seconds)
end

local function openChest()
  if chestOpened then return MessageBox.ShowLableTips("宝箱已经空了") end
  chestOpened = true
  openLid(0.3)
  local onScreen = Place.Project(this.map.cam, chest.Transform.Position)
  Bag.Add(TREASURE, 1, GameObjectUtil.getUiCamera():ScreenToWorld(Vector3.New(onScreen.x, onScreen.y, 0)))
end

local function talk()
  Place.Choose {
    title = "山中隐士",
    text = "黑石寨的人马昨夜又过了河。将军此去，可要老朽指一条路？",
    buttons = {
      { "请教", function() PlaceHud.SetHint(chestOpened and "隐士：从烽火台出兵，直取黑石寨" or "隐士：南边小路尽头，藏着一只宝箱") end },
      { "告辞", color = "stone" },
    },
  }
end

-- Adds an NPC that the hero walks up to when it is tapped. The NPC's own cell is blocked, so the walk ends beside it.
local function addNpc(kind, resid, x, y, meet)
  local function arrived()
    if math.abs(hero.GridX - x) > 1 or math.abs(hero.GridY - y) > 1 then return end
    hero.Transform.LocalEulerAngles = Facing.Euler(3.5)
    meet()
  end
  return this.map:AddObjRpgNpc {
    npcfg = { npctype = kind }, itemcfg = { posid = x * 10000 + y }, resid = resid, step = 1,
    AIfun = function() this.map:MainUnitToNode { gridx = x - 1, gridy = y, callback = arrived } end,
  }
end

local function showButtons()
  PlaceHud.SetButtons { { mounted and "下马" or "上马", function()
    hero:ChangeSkin { horseid = mounted and "" or "pony", callback = function(hasMount)
      mounted = hasMount
      showButtons()
    end }
  end, color = "jade" } }
end

local function populate()
  if Place.name ~= "trail" then return end -- the player has turned back, and the scene is about to go
  hero = this.map:AddObjUnit(PLAYER_ID, PLAYER_TYPE, START.x, START.y, SPEED, { heroid = Player.face, horseid = "pony" })
  hero.Transform.LocalEulerAngles = Facing.Euler(4)
  hero:GetComponent("BoxCollider").Enabled = false -- taps are for the ground behind the hero
  mounted = true
  showButtons()

  chest = addNpc(CHEST_KIND, "", 17, 11, openChest)
  chest.Transform.LocalEulerAngles = Facing.Euler(6.8)
  if chestOpened then openLid(0) end

  -- the client turns a person's model itself, so only the shade is tilted
  hermit = addNpc(RESTING_KIND, HERMIT, 17, 5, talk)
  hermit.Transform:Find("shade").LocalEulerAngles = Vector3.New(60, 0, 0)
end

function this.Enter()
  Facing.SetTrail(this.map)
  this.map:InitRpgCtrl(MAP, { Scene3D = false, CamUpdateMove = true, collecting = 0, onMapready = populate })
end

function this.IsReady() return hero and hero:IsModelInit() and hermit:GetComponentInChildren(BindPoint) ~= nil end

function this.Leave() hero, chest, hermit = nil, nil, nil end

-- The cell where the hero stands, as "3,8"; nil while he walks.
function this.HeroCell() return hero and not hero.walking and hero.GridX .. "," .. hero.GridY or nil end

-- Returns the screen point of a cell, "hero", "chest" or "hermit".
function this.Screen(what)
  if not hero then return end
  local unit = ({ hero = hero, chest = chest, hermit = hermit })[what]
  if unit then return Place.Project(this.map.cam, unit.Transform.Position + Vector3.New(0, 0.3, 0)) end
  local cell = this.map:getNode(Place.Cell(what))
  return Place.Project(this.map.cam, Vector3.New(cell.posX, cell.posY, 0))
end

-- The units of a battle. Each is one table: the host reads it to make the unit, keeps it as "ctrl" and calls its functions, and the
-- battle panel shows its hp and anger.
BattleUnit = {}
BattleUnit.__index = BattleUnit

-- Called when a hero has left the animation of a skill.
function BattleUnit:backToPos(beforetm) end

function BattleUnit:todie() end

local HEROES, FORMATIONS = "stBattle1GeneralUnitListUserCmd", "stBattle1SoldierGrpUnitListUserCmd"
local NPC, FULL_ANGER = 1, 100
local MODEL_SCALES = { [202] = 0.85 }

local all, byId = {}, {}
local arrivals = {} -- units that have been received, and not yet handed to the host

function Battle.Unit(id) return byId[id] end

-- Returns the units in the order of their arrival.
function Battle.AllUnits() return all end

function Battle.units() return #all end

local function newUnit(sent)
  local unit = setmetatable({
    unitID = sent.unitID, unitSide = math.floor(sent.unitID / 256), eType = sent.eType, state = sent.state,
    posx = sent.pos.x, posy = sent.pos.y, gridPosX = sent.gridPos and sent.gridPos.x, gridPosY = sent.gridPos and sent.gridPos.y,
    hp = sent.hp, hpMax = sent.hp, anger = sent.anger, angerMax = FULL_ANGER, modelScale = 1,
  }, BattleUnit)
  unit.ctrl = unit
  return unit
end

-- sent: a t_BattleGeneralUnit
function BattleUnit.Hero(sent)
  local unit, general = newUnit(sent), sent.general
  local isNpc = sent.eType == NPC
  unit.row = ConfigAsset.Get(isNpc and "NPCDataConfig" or "HeroConfig", general.id)
  unit.npcId = isNpc and 1 or 0
  unit.modelScale = MODEL_SCALES[general.id] or 1
  unit.hero = { id = general.id, level = general.level, skill = general.skill, ColorName = unit.row.name }
  return unit
end

-- sent: a t_BattleSoldierGrpUnit, whose first troop says what all its soldiers look like.
function BattleUnit.Formation(sent)
  local unit, troop = newUnit(sent), sent.soldiers[1]
  unit.isSoldier, unit.soliderNum, unit.soliders = 1, sent.curNum, sent.soldiers
  unit.hero = { id = troop.id, level = troop.level, skill = sent.skill }
  return unit
end

-- Lists the unit here; the caller hands it to the host.
function Battle.Register(unit)
  local former = byId[unit.unitID]
  unit.index = former and former.index or #all + 1
  all[unit.index], byId[unit.unitID] = unit, unit
  return unit
end

-- Unit lists that follow each other become one list for the host, and the battle waits until their models are loaded.
local function receive(make)
  return function(message)
    for _, sent in ipairs(message.units) do table.insert(arrivals, Battle.Register(make(sent))) end
    local following = BattlePlayer.Next()
    if following == HEROES or following == FORMATIONS or #arrivals == 0 then return end
    local list = arrivals
    arrivals = {}
    BattlePlayer.Hold("units")
    FightUtil.OnUnitList(list)
  end
end

local function forget() all, byId, arrivals = {}, {}, {} end

BattlePlayer.On(HEROES, receive(BattleUnit.Hero))
BattlePlayer.On(FORMATIONS, receive(BattleUnit.Formation))
BattlePlayer.OnEnd(forget)
LuaMessenger.AddListener("battle.role.load.end", function() BattlePlayer.Release("units") end)

-- A move with a time is a walk; one with a speed instead is left to the other parts. After a walk, a hero faces the enemy again.
BattlePlayer.On("stUnitMoveUserCmd", function(move)
  if move.moveSpeed > 0 or move.moveTime == 0 then return end
  FightUtil.WalkRoleToPos(move.unitid, move.moveEndPos.x / 1000, move.moveEndPos.y / 1000, move.moveTime / 1000)
  StartTask(function()
    Battle.Pass(move.moveTime / 1000)
    if Battle.running then FightUtil.ResetDir(move.unitid) end
  end)
end)

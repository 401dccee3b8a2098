-- Skills: their stages and bullets, their numbers, the darkening of a main skill and the cinematic of a super skill.
-- A message's skill id is the table's times 1000, plus the level.
local START, SHRINK, BROKEN, BULLET = 0, 5, 6, 9
local MAIN, SUPER = 1, 2
local DAMAGE, SHAKE_SECONDS = 4, 0.2
local COMBO_PANEL = "fuben/LianJi"
local LOAD_SECONDS = 2

for _, path in ipairs {
  "effect/fx_slash", "effect/fx_hit", "effect/fx_ring", "effect/fx_arrow", "effect/fx_goose", "effect/dazhao_baodian", "superskill/su_wan_rain",
} do table.insert(BattlePlayer.preload, path) end

-- While a super skill plays: { name, action, strikes }.
Battle.cinematic = nil

-- While a main skill plays: the id of its hero.
Battle.caster = nil

local function flightSeconds(action, skill)
  if skill.flyspeed == 0 then return 0 end
  local from, to = FightUtil.GetRolePos(action.flyid), FightUtil.GetRolePos(action.target)
  return math.sqrt((to.x - from.x) ^ 2 + (to.y - from.y) ^ 2) / (skill.flyspeed / 1000)
end

local function actionOf(message, skill)
  local dest = message.destPos or { x = 0, y = 0 }
  local action = {
    actionId = message.actionId, unitid = message.unitid, skillid = skill.id, skilltype = message.skilltype, action = message.action,
    stage = message.stage, flyid = message.flyid ~= 0 and message.flyid or message.unitid, target = message.target,
    realTargets = message.realTargets, destPosX = dest.x / 1000, destPosY = dest.y / 1000,
  }
  action.flyTime = flightSeconds(action, skill)
  return action
end

-- The heroes whose main skills play, by id. As for the host, the first end is the end for all of them.
local casters = {}

-- Starts or ends a main skill. CombatTime is told first: the host shifts the skill's bullets by the time that it has measured.
local function setMainSkill(on, action)
  Battle.caster = on and action.unitid or nil
  casters = on and casters or {}
  casters[action.unitid] = on or nil
  CombatTime.OnMainSkill(on)
  FightUtil.OnMainSkill(on, action.unitid)
  for _, unit in ipairs(Battle.AllUnits()) do
    FightUtil.BattleToGray(unit.unitID, on and not casters[unit.unitID])
  end
end

-- Holds the battle while the cinematic loads, or the skill's end could be played before it. The wait has a time limit, since the host does
-- not report a cinematic that never comes.
local function awaitCinematic()
  BattlePlayer.Hold("cinematic loads")
  StartTask(function()
    Wait.Seconds(LOAD_SECONDS)
    BattlePlayer.Release("cinematic loads")
  end)
end

local function setSuperSkill(on, action, skill)
  if on then awaitCinematic() end
  Battle.cinematic = on and { name = skill.name, action = action, strikes = 0 } or nil
  CombatTime.OnSuperMainSkill(on)
  FightUtil.OnSuperMainSkill(on)
end

local FREEZES = { [MAIN] = setMainSkill, [SUPER] = setSuperSkill }

BattlePlayer.On("stSkillActionUserCmd", function(message)
  local skill = ConfigAsset.Get("SkillConfig", message.skillid)
  if not skill then return end
  local action = actionOf(message, skill)
  if action.action == BULLET then
    local dest = Vector3.New(action.destPosX, 0, action.destPosY)
    return FightUtil.OnStartBullet(0, action.unitid, action.flyid, action.target, skill.id, skill.bulletid, action.actionId, action.flyTime, dest)
  end
  local freeze = FREEZES[action.skilltype]
  if freeze and action.action == START then freeze(true, action, skill) end
  if freeze and (action.action == SHRINK or action.action == BROKEN) then freeze(false, action, skill) end
  FightUtil.OnSkillAction(action)
end)

local function shakeCamera()
  FightUtil.shakeCamera()
  Wait.Seconds(SHAKE_SECONDS)
  FightUtil.removeShakeCamera(true)
end

BattlePlayer.On("stSkillResultUserCmd", function(m)
  local isCritical = m.result == DAMAGE and m.param1 ~= 0
  if isCritical then StartTask(shakeCamera) end
  FightUtil.OnSkillResult(m.attackerid, m.targetid, m.skillid, m.result, m.param0, m.param1, m.param2, m.param3, m.param4, m.param5, m.param6, 0, 0, 0)
end)

-- Holds the battle while a cinematic plays, and hides the head bars: they belong to the battle's camera, which is off.
local function showCinematic(playing)
  GameObject.Find("BloodRoot"):GetComponent(Canvas).Enabled = not playing
  if playing then
    BattlePlayer.Hold("cinematic")
    BattlePlayer.Release("cinematic loads")
    UI.Show(COMBO_PANEL, Battle.cinematic and #Battle.cinematic.action.realTargets)
  else
    BattlePlayer.Release("cinematic")
    UI.Hide(COMBO_PANEL)
    if Battle.running then Battle.SetSpeed(Battle.speed) end -- the host has gone back to the normal speed
  end
end

-- Each shake of the cinematic's camera is a strike.
local function onShake()
  local cinematic = Battle.cinematic
  if not cinematic then return end
  cinematic.strikes = cinematic.strikes + 1
  local action = cinematic.action
  for _, target in ipairs(action.realTargets) do FightUtil.OnUnitBeAttack(action.unitid, target, action.skillid, 0) end
end

function Battle.SkipCinematic() LuaMessenger.Broadcast("battle.super.skill.skip.result", { {} }) end

LuaMessenger.AddListener("battle.release.supermainskill", showCinematic)
LuaMessenger.AddListener("effect.evt.camera.shake", onShake)
BattlePlayer.OnEnd(function() Battle.cinematic, Battle.caster, casters = nil, nil, {} end)

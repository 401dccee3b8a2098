-- Feeds the host's battle window, for developers. Pressing both mouse buttons shows and hides the window.
BattleDebug = {
  on = false,
  lines = {}, -- how many lines of each kind this battle has had
}

local OTHER, SKILL, BUFF, DAMAGE, HEAL, UNIT_STATE, STAGE, RAGE, MESSAGE = 0, 1, 2, 3, 4, 5, 6, 7, 8
local FROM_SERVER = 1
local SKILL_BEGINS = 0
local DAMAGE_RESULT, HEAL_RESULT = 4, 5
local HP, ANGER = 1, 3
local RESULT_STAGE, STAGE_ENDS = 3, 1
local PLAYER_AGAINST_ROBOT = 1

local function on(class, handler)
  BattlePlayer.On(class, function(message)
    if BattleDebug.on then handler(message) end
  end)
end

local function tell(kind, time, line)
  line.type, line.time = kind, time
  BattleDebug.lines[kind] = (BattleDebug.lines[kind] or 0) + 1
  FightUtil.AddFightInfo(line)
end

local function feedSide(side)
  local sums = { side = side, hp = 0, maxHp = 0, zhanli = 0 }
  for _, unit in ipairs(Battle.AllUnits()) do
    if unit.unitSide == side then
      sums.hp, sums.maxHp, sums.zhanli = sums.hp + unit.hp, sums.maxHp + unit.hpMax, sums.zhanli + unit.hero.level * 100
    end
  end
  FightUtil.InitSideData(sums)
end

local function addHero(unit)
  local id, hero = unit.unitID, unit.hero
  FightUtil.AddHero {
    id = id, side = unit.unitSide, name = hero.ColorName, level = hero.level,
    hp = unit.hp, maxHp = unit.hpMax, anger = unit.anger, maxAnger = unit.angerMax,
  }
  FightUtil.UpdateHeroData {
    id = id,
    prop = {
      { id = 1, name = "武将", value = hero.id },
      { id = 2, name = "生命上限", value = unit.hpMax },
      { id = 3, name = "怒气上限", value = unit.angerMax },
      { id = 4, name = "技能数", value = #hero.skill },
    },
  }
end

local function addFormation(unit)
  local troop = unit.hero
  FightUtil.AddSoldier {
    id = unit.unitID, side = unit.unitSide, name = ConfigAsset.Get("SoldierbaseConfig", troop.id).name,
    hp = unit.hp, maxHp = unit.hpMax, count = unit.soliderNum, maxCount = unit.soliderNum,
    singleHp = unit.hpMax / math.max(1, unit.soliderNum),
    prop = { { id = troop.id, prop = { { id = 1, name = "等级", value = troop.level } } } },
  }
end

local function arrivals(add)
  return function(message)
    for _, sent in ipairs(message.units) do
      local unit = Battle.Unit(sent.unitID)
      add(unit)
      feedSide(unit.unitSide)
    end
  end
end

LuaMessenger.AddListener("scene.enter.battle.scene", function(info)
  if not BattleDebug.on or not Battle.running then return end
  BattleDebug.lines = {}
  FightUtil.OpenDebug(true)
  FightUtil.InitData { battleId = info.battleID, battleType = info.tp, dupId = info.dupID, attackType = PLAYER_AGAINST_ROBOT }
  tell(OTHER, 0, { content1 = "进入战场", content2 = "副本 " .. info.dupID })
end)

on("stBattle1GeneralUnitListUserCmd", arrivals(addHero))
on("stBattle1SoldierGrpUnitListUserCmd", arrivals(addFormation))

on("stSkillActionUserCmd", function(m)
  if m.action == SKILL_BEGINS then tell(SKILL, m.dwTimestamp, { id = m.unitid, skillId = m.skillid }) end
end)

on("stSkillResultUserCmd", function(m)
  local line = { id = m.targetid, skillId = m.skillid, damage = m.param0, heal = m.param0, param1 = m.param1, param2 = m.param2, abDmg = m.param3 }
  if m.result == DAMAGE_RESULT then tell(DAMAGE, m.dwTimestamp, line) end
  if m.result == HEAL_RESULT then tell(HEAL, m.dwTimestamp, line) end
end)

on("stUnitHPMPChangeUserCmd", function(m)
  local unit = Battle.Unit(m.unitid)
  if m.changeType == ANGER then
    FightUtil.UpdateHeroAnger { id = m.unitid, anger = m.curValue }
    tell(RAGE, m.dwTimestamp, { id = m.unitid, curValue = m.curValue, changeValue = m.changeValue })
  elseif m.changeType == HP and unit.isSoldier then
    local singleHp = unit.hpMax / math.max(1, unit.soliderNum)
    FightUtil.UpdateSolider { id = m.unitid, hp = m.curValue, count = math.ceil(m.curValue / singleHp), singleHp = singleHp }
  elseif m.changeType == HP then
    FightUtil.UpdateHeroHp { id = m.unitid, hp = m.curValue }
  end
  feedSide(unit.unitSide)
end)

on("stUnitBuffChangeUserCmd", function(m) tell(BUFF, m.dwTimestamp, { id = m.unitID, tp = m.tp, buffId = m.buffID }) end)

on("stUnitStateChangeUserCmd", function(m) tell(UNIT_STATE, m.dwTimestamp, { id = m.unitd, state = m.state }) end)

on("stBattleKillOneUserCmd", function(m) tell(MESSAGE, m.dwTimestamp, { id = m.attackerID, message = "击败了 " .. m.targetID }) end)

on("stBattleStageChangeUserCmd", function(m) tell(STAGE, m.dwTimestamp, { level = FROM_SERVER, stage = m.stage, change = m.change }) end)

-- The battle window takes the winner as the result: 1 left, 2 right.
on("stBattleResultUserCmd", function(m)
  tell(STAGE, m.dwTimestamp, { level = FROM_SERVER, stage = RESULT_STAGE, change = STAGE_ENDS, result = 3 - m.lostSide })
end)

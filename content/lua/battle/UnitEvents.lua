-- What happens to a unit: moves at a speed, hits, hit points and rage, buffs, death, and a new start.
local HP, ANGER = 1, 3
local ADD_BUFF, ICEBOUND = 1, 14

for _, path in ipairs { "role/w_yang_skin", "effect/fx_ice", "effect/fx_puff" } do table.insert(BattlePlayer.preload, path) end

BattlePlayer.On("stUnitMoveUserCmd", function(move)
  if move.moveSpeed == 0 and move.moveTime > 0 then return end -- a timed walk, which battle/Units plays
  local to = move.moveEndPos
  FightUtil.OnUnitMove(move.unitid, move.flag, move.moveType, to.x, to.y, move.moveSpeed, move.moveTime, move.moveSkillID)
end)

-- A message's skill id is the table's times 1000, plus the level.
BattlePlayer.On("stUnitBeAttackUserCmd", function(hit)
  FightUtil.OnUnitBeAttack(hit.attackerID, hit.targetID, hit.skillID, hit.mecType)
end)

local function headCount(troops)
  local count = 0
  for _, troop in ipairs(troops) do count = count + troop.curNum end
  return count
end

BattlePlayer.On("stUnitHPMPChangeUserCmd", function(change)
  local unit = Battle.Unit(change.unitid)
  if change.changeType == HP then unit.hp = change.curValue end
  if change.changeType == ANGER then
    unit.anger = change.curValue
    Battle.canSkill = unit.anger >= unit.angerMax and not BattlePlayer.Next()
  end
  if not unit.isSoldier then
    FightUtil.OnUnitHpMpChange(unit.unitID, change.changeType, change.curValue, change.changeValue)
  elseif change.changeType == HP then
    unit.unit:OnHpChange(change.curValue, headCount(change.soldiers))
  end
end)

BattlePlayer.On("stUnitBuffChangeUserCmd", function(change)
  local mechanics, freezes = {}, false
  for i, id in ipairs(change.buffMecID) do
    mechanics[i] = { mecID = id }
    freezes = freezes or id == ICEBOUND
  end
  FightUtil.OnUnitBuffChange {
    unitID = change.unitID, tp = change.tp, buffID = change.buffID, buffMec = mechanics,
    markLayers = change.markLayers, overlayCount = change.markLayers,
  }
  -- The host delays a freeze until OnTriggerAnim. No hero of these battles is frozen during a skill, so it is called at once.
  if freezes and change.tp == ADD_BUFF then FightUtil.GetRole(change.unitID):OnTriggerAnim() end
end)

BattlePlayer.On("stUnitStateChangeUserCmd", function(change) FightUtil.OnUnitStateChange(change.unitd, change.state) end)

BattlePlayer.On("stUnitRemoveUserCmd", function(message) FightUtil.OnUnitRemove(message.unitID) end)

BattlePlayer.On("stBattleKillOneUserCmd", function(kill)
  FightUtil.OnUnitKillOne(kill.attackerID, kill.targetID, kill.recoverType, kill.recoverValue)
end)

-- The units that the server places anew start again. A formation reads its full hit points from its table.
BattlePlayer.On("stBattle1UpdatePosUserCmd", function(message)
  for _, info in ipairs(message.infos) do
    local unit = Battle.Unit(info.unitID)
    unit.hp = unit.hpMax
    FightUtil.OnUnitReset(unit.unitID)
  end
end)

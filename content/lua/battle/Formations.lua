-- The attacks of formations. Archers shoot from where they stand, all others charge; each blow and arrow pushes the target.
local START, ARCHERS = 0, 2
local CHARGE_SPEED, QUICK_START, IN_A_WAVE = 6, 1, 1
local REACH = 3 -- between the middles of two troops whose front rows meet

for _, path in ipairs { "weapon2/arrow", "effect/E_b_qibing_skill02" } do table.insert(BattlePlayer.preload, path) end

local attacks = {} -- { skill, target } by action id

local function charge(unit, target)
  local from, to = FightUtil.GetRolePos(unit.unitID), FightUtil.GetRolePos(target.unitID)
  local x = to.x - REACH * unit.unit.originalDir
  local seconds = math.sqrt((x - from.x) ^ 2 + (to.y - from.y) ^ 2) / CHARGE_SPEED
  FightUtil.Skill_MoveRole_Soldier(unit.unitID, QUICK_START, x, to.y, seconds, true, 0, true, IN_A_WAVE)
end

BattlePlayer.On("stSkillActionUserCmd", function(message)
  local unit, target = Battle.Unit(message.unitid), Battle.Unit(message.target)
  if message.action ~= START or not unit.isSoldier then return end
  local skill = message.skillid
  attacks[message.actionId] = { skill = skill, target = target }
  unit.unit:InSkill(skill, message.actionId, target.unitID)
  if unit.hero.id == ARCHERS then unit.unit:ShowAttack() else charge(unit, target) end
end)

-- A troop is pushed once an attack, by the first blow that falls.
LuaMessenger.AddListener("to.skill.data", function(actionId)
  local attack = attacks[actionId]
  attacks[actionId] = nil
  if attack and attack.target.isSoldier then attack.target.unit:ShowHit(attack.skill) end
end)

BattlePlayer.OnEnd(function() attacks = {} end)

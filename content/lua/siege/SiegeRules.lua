-- The rules of the siege. Each unit is one table: the host reads its fields, and calls its capitalised functions.
-- Damage is fixed, so the player's orders and their times are a whole recording of the battle.
require "siege/Stride"

Siege = {
  soldiers = 0, -- how many stand on the map
  over = nil, -- "won" or "lost"
  orders = {}, -- given so far: { time, kind, x, y }, with a cell
}

local MELEE, RANGED = 1, 2
local WIN, DIE = 6, 7 -- animations
local UNBOUND = 3 -- an effect's kind of target
local ATTACK_PERIOD, RINGS, TOWER_RANGE = 1.5, 3, 12
local STONE_DAMAGE, STONE_RANGE, CATAPULT_CELL = 80, 2.5, { 8, 20 }
local RUIN_SINK = 4 -- sorting orders by which a ruin is lowered, so that it covers only soldiers behind its far wall
local REPLAY_LEAD = 1 -- seconds before a replay's first order, however long the player had looked around
local ZERO = Vector3.New(0, 0, 0)

local LANCER = { id = 3, res = "b_qiangbing_role01", weapon = "lance", attackType = MELEE, attackSpacing = 2, maxHp = 60, atk = 7 }
local ARCHER = { id = 2, res = "b_gongbing_role01", weapon = "bow", attackType = RANGED, attackRange = 1.5, maxHp = 36, atk = 6 }
local LIN_ZE = { id = 1001, attackType = MELEE, attackSpacing = 2, isLeader = 1, triggerRange = 0.3, maxHp = 140, atk = 14 }
local TROOPS = { lancers = { LANCER, LANCER, LANCER, LANCER }, archers = { LIN_ZE, ARCHER, ARCHER, ARCHER } }
-- The towers reach the whole yard, and kill either troop alone wherever it lands. Both together take the fort.
local FORT = {
  { name = "hall", id = 1, res = "fort_hall", posx = 9, posy = 9, maxHp = 360 },
  { name = "tower1", id = 4, res = "fort_tower", posx = 14, posy = 8, maxHp = 150, atk = 16 },
  { name = "tower2", id = 4, res = "fort_tower", posx = 8, posy = 14, maxHp = 150, atk = 16 },
  { name = "camp", id = 2, res = "fort_camp", posx = 14, posy = 14, maxHp = 80 },
}

local map, onOver
local soldiers, buildings, waiting, clock, lastGid = {}, {}, {}, 0, 0

-- Keeps the waiting actions in the order of their times; those of one time stay in the order in which they were given.
local function after(seconds, action)
  local time, place = clock + seconds, #waiting + 1
  while place > 1 and waiting[place - 1].time > time do place = place - 1 end
  table.insert(waiting, place, { time = time, action = action })
end

local function sound(name) LuaMessenger.Broadcast("audio.play.sound", { name .. ".wav", 0 }) end
local function orderOf(x, y) return map.BuildingOrder + x * map.orderXScale + y * map.orderYScale end

local function effect(name, at, scale)
  F2Util.PlayEffect(name, 0, UNBOUND, 0, Vector3.New(at.x, at.y, 0), 0, 0, ZERO, scale, map.BulletOrder, false, ZERO)
end

local function class(fields)
  fields.__index = fields
  return fields
end

local function newUnit(kind, fields)
  local unit = setmetatable({}, kind)
  for key, value in pairs(fields) do unit[key] = value end
  lastGid = lastGid + 1
  unit.gid, unit.hp, unit.ctrl = lastGid, unit.maxHp, unit
  return unit
end

-- Counts those who are still to land, too.
local function isArmyLost()
  for _, soldier in ipairs(soldiers) do
    if soldier.hp > 0 then return false end
  end
  return Siege.Used("lancers") and Siege.Used("archers")
end

local function finish(result)
  Siege.over = result
  if result == "won" then sound("victory") end
  for _, building in ipairs(buildings) do F2Util.BuildingStopInvoke(building.gid) end
  for _, soldier in ipairs(soldiers) do
    if soldier.ready then soldier:halt(WIN) end
  end
  onOver(result)
end

local Soldier = class { isSoldier = 1, attackSpacing = 1 }

function Soldier:SetSoldierTransform(transform)
  self.x, self.y, self.ready = transform.Position.x, transform.Position.y, true
  Siege.soldiers = Siege.soldiers + 1
end

function Soldier:SetVec(x, y) self.x, self.y = x, y end
function Soldier:ForceToMoveToTarget() self:SetDestAttackPos(self.target.x, self.target.y - 1.2) end

function Soldier:SetDestAttackPos(x, y)
  self.goal = { x = x, y = y }
  F2Util.MoveSoldier(self.gid, self.x, self.y, 0, false, false) -- from here on the host calls UpdateMove
end

function Soldier:UpdateMove()
  local x, y, seconds = Stride.Next(self, self.goal, F2BuildUtil.isWorldPosAvailable)
  if x then
    F2Util.MoveSoldier(self.gid, x, y, seconds, true, false)
  else
    F2Util.SoldierPlayAttack(self.gid, 0, ATTACK_PERIOD)
  end
end

-- For an archer the host passes the position of the bow.
function Soldier:AttackDone(bow)
  if bow then
    sound("arrow")
    F2Util.AddArrowToTakeDamage("siege/arrow", self.gid, self.target.gid, self.atk, 5, 0.7, "fx_hit", 0, ("attackPos,%f,%f"):format(bow.x, bow.y), "")
  else
    sound("slash")
    self.target:hurt(self.atk, { x = (self.x + self.target.x) / 2, y = (self.y + self.target.y) / 2 + 0.6 }, "fx_hit")
  end
end

function Soldier:think()
  if self.target then return end
  self.target = Stride.Nearest(self, buildings)
  if self.isLeader then F2Util.SetSoldierBuffIcon(self.gid, "leader", true) end
  if self.target then F2Util.SetSoldierAtkTargetAndMoveToSurroundPos(self.gid, self.target.gid, RINGS) end
end

function Soldier:halt(animation)
  self.target = nil
  F2Util.SoldierStopInvoke(self.gid)
  F2Util.StopMove(self.gid)
  if animation then F2Util.ChangeSoldierAniState(self.gid, animation) end
end

function Soldier:hurt(damage)
  if not self.ready or Siege.over then return end
  self.hp = self.hp - damage
  F2Util.SoldierHPChange(self.gid, self.hp, self.maxHp)
  sound("hit")
  effect("fx_hit", { x = self.x, y = self.y + 0.4 }, 0.3)
  if self.hp > 0 then return end
  self.ready, Siege.soldiers = false, Siege.soldiers - 1
  self:halt(DIE)
  F2Util.battleManager:getSoldier(self.gid).Ctrl.hpTransform.GameObject:SetActive(false)
  if self.isLeader then F2Util.SetSoldierBuffIcon(self.gid, "leader", false) end
  after(2, function() F2Util.RemoveSoldier(self.gid) end)
  if isArmyLost() then finish("lost") end
end

local Building = class { isBuilding = 3, smallLength = 5, offsetStr = "0,0", surroundRange = 2, initActive = true }

function Building:SetTransform(transform) self.x, self.y, self.ready = transform.Position.x, transform.Position.y, true end

function Building:GetDamageFromObj(damage, point, effectName)
  sound("hit")
  self:hurt(damage, point, effectName)
end

function Building:hurt(damage, point, effectName)
  if not self.ready or Siege.over then return end
  self.hp = math.max(0, self.hp - damage)
  F2Util.BuildingHPChange(self.gid, self.hp, self.maxHp)
  effect(effectName, point, 0.35)
  if self.hp == 0 then self:fall() end
end

function Building:AttackDone()
  local target = self.target
  if not target then return end
  sound("arrow")
  F2Util.AddArrowToTakeDamage2("siege/arrow", self.gid, target.gid, 7, 0.4, 0, function() target:hurt(self.atk) end, "siege/trail")
end

function Building:think()
  if not self.atk then return end
  local former = self.target
  self.target = Stride.Nearest(self, soldiers, TOWER_RANGE)
  if self.target == former then return end
  if not self.target then return F2Util.BuildingStopInvoke(self.gid) end
  F2Util.SetBuildingAttackTarget(self.gid, self.target.gid)
  if not former then F2Util.BuildingPlayAttack(self.gid, 0.2, ATTACK_PERIOD) end
end

function Building:fall()
  self.ready = false
  sound("hit")
  effect("fx_collapse", { x = self.x, y = self.y + 0.6 }, 1)
  F2Util.RemoveBuilding(self.gid)
  F2Util.AddWasteBuilding(self.gid, "ruin", Vector3.New(self.x, self.y, 0), orderOf(self.posx + 1, self.posy + 1) - RUIN_SINK)
  for _, soldier in ipairs(soldiers) do
    if soldier.target == self then soldier:halt() end
  end
  if self.name == "hall" then finish("won") end
end

local Catapult = class { posx = CATAPULT_CELL[1], posy = CATAPULT_CELL[2] }

function Catapult:SetTransform(transform)
  self.from = transform.Position + Vector3.New(0, 1.3, 0)
  transform.EulerAngles = Facing.Euler(math.deg(math.atan2(self.aim.x - self.from.x, 2 * (self.aim.y - self.from.y))) / 30)
  after(0.4, function() transform:GetComponent("Animator"):SetTrigger("tattack") end)
end

function Catapult:AttackDone()
  F2Util.AddArrowToTakeDamage4("siege/stone", self.from, self.aim, 4.5, 2.5, 0, function()
    sound("hit")
    effect("fx_collapse", self.aim, 0.6)
    local building = Stride.Nearest(self.aim, buildings, STONE_RANGE)
    if building then building:hurt(STONE_DAMAGE, self.aim, "fx_hit") end
  end, "siege/trail", 0)
end

local function land(troop, x, y)
  sound("horn")
  for i, fields in ipairs(troop) do
    local soldier = newUnit(Soldier, fields)
    soldier.posx, soldier.posy = x, y
    table.insert(soldiers, soldier)
    after(0.45 * (i - 1), function() F2Util.AddSoldier(soldier.gid, soldier) end)
  end
end

local function bombard(x, y)
  local catapult = newUnit(Catapult, { aim = Vector3.New(map:GridToWorldPos(x, y)) })
  F2Util.AddMachine(catapult.gid, catapult, "catapult", orderOf(catapult.posx, catapult.posy))
end

-- Puts the fort on a map that has just been loaded. over(result) is called at the end; a recording plays by itself.
function Siege.Start(fortMap, over, recording)
  map, onOver = fortMap, over
  soldiers, buildings, waiting, clock, lastGid = {}, {}, {}, 0, 0
  Siege.soldiers, Siege.over, Siege.orders = 0, nil, {}
  for i, fields in ipairs(FORT) do
    local building = newUnit(Building, fields)
    buildings[i] = building
    F2Util.AddBuilding(building.gid, building, building.res, orderOf(building.posx + 1, building.posy + 1))
  end
  for _, order in ipairs(recording or {}) do
    after(REPLAY_LEAD + order.time - recording[1].time, function() Siege.Order(order.kind, order.x, order.y) end)
  end
end

-- "lancers" and "archers" land on the cell, "catapult" shoots at it.
function Siege.Order(kind, x, y)
  table.insert(Siege.orders, { time = clock, kind = kind, x = x, y = y })
  if TROOPS[kind] then land(TROOPS[kind], x, y) else bombard(x, y) end
end

function Siege.Used(kind)
  for _, order in ipairs(Siege.orders) do
    if order.kind == kind then return true end
  end
  return false
end

function Siege.Building(name)
  for _, building in ipairs(buildings) do
    if building.name == name then return building end
  end
end

function Siege.IsBuilt()
  for _, building in ipairs(buildings) do
    if not building.ready then return false end
  end
  return true
end

function Siege.hp(name) return Siege.Building(name).hp end

function Siege.Update(seconds)
  local now, due = clock + seconds, {}
  while waiting[1] and waiting[1].time <= now + 1e-6 do table.insert(due, table.remove(waiting, 1)) end
  for _, wait in ipairs(due) do
    clock = wait.time -- what follows from an action keeps its distance, however late the frame has come
    wait.action()
  end
  clock = now
  if Siege.over then return end
  for _, units in ipairs { soldiers, buildings } do
    for _, unit in ipairs(units) do
      if unit.ready then unit:think() end
    end
  end
end

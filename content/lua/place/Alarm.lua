-- The alarm in the home town: two of the fort's lancers make for the hall, and the tower shoots at them.
require "siege/Stride"

Alarm = { raiders = {} }

local GATE = { { 19, 9 }, { 19, 11 } } -- the cells where they appear
local FIRST_GID, HIT_POINTS, SHOT_DAMAGE, SHOT_PERIOD = 1, 90, 30, 1.1
local ON_SOLDIER, DIE = 1, 7
local ZERO = Vector3.New(0, 0, 0)

local map, tower, goal, target, onOver
local waits = {}

local function sound(name) LuaMessenger.Broadcast("audio.play.sound", { name .. ".wav", 0 }) end

local function after(seconds, action)
  table.insert(waits, StartTask(function()
    Wait.Seconds(seconds)
    action()
  end))
end

local function isFree(x, y) return BuildManager.Instance:gridToBuildingGID(Vector2.New(map:WorldToGridPos(x, y))) == 0 end

local function aim()
  target = nil
  for _, raider in ipairs(Alarm.raiders) do
    if raider.ready and not target then target = raider end
  end
  if target then BuildF2Util.SetBuildingAttackTarget(tower.gid, target.gid) end
end

local Raider = { id = 3, res = "b_qiangbing_role02", weapon = "lance", isSoldier = 1, maxHp = HIT_POINTS }
Raider.__index = Raider

function Raider:SetSoldierTransform(transform)
  self.x, self.y, self.ready = transform.Position.x, transform.Position.y, true
  BuildF2Util.SoldierHPChange(self.gid, self.hp, self.maxHp)
  BuildRoleUtil.MoveSoldier(self.gid, self.x, self.y, 0, false, false) -- from here on the host calls UpdateMove
  aim()
end

function Raider:SetVec(x, y) self.x, self.y = x, y end

function Raider:UpdateMove()
  local x, y, seconds = Stride.Next(self, self.goal, isFree)
  if x then return BuildRoleUtil.MoveSoldier(self.gid, x, y, seconds, true, false) end
  BuildF2Util.SetSoldierLookAt(self.gid, goal)
  BuildF2Util.SetSoldierAttack(self.gid, true)
  self:strike()
end

-- The town has no attack cycle for soldiers: each blow is played by itself.
function Raider:strike()
  if not self.ready then return end
  BuildRoleUtil.GetSoldierByGid(self.gid).Ctrl:PlayAttack()
  after(1.2, function() self:strike() end)
end

function Raider:AttackDone() sound("slash") end

function Raider:hurt()
  if not self.ready then return end
  self.hp = self.hp - SHOT_DAMAGE
  BuildF2Util.SoldierHPChange(self.gid, self.hp, self.maxHp)
  BuildF2Util.PlayEffect("fx_hit", self.gid, ON_SOLDIER, 0, ZERO, 0, 0, ZERO, 0.6, map.BulletOrder, false, ZERO)
  if self.hp > 0 then return end
  self.ready = false
  local soldier = BuildRoleUtil.GetSoldierByGid(self.gid)
  soldier:PlaySuccAni(DIE)
  soldier.Ctrl.hpTransform.GameObject:SetActive(false)
  BuildRoleUtil.ShowRoleIcon(self.gid, false)
  aim()
  if target then return end
  after(2, function()
    Alarm.Stop()
    onOver()
  end)
end

local function shoot()
  local raider = target
  if not raider then return end
  sound("arrow")
  BuildF2Util.AddArrowToTakeDamage2("siege/arrow", tower.gid, raider.gid, 8, 0.4, 0, function() raider:hurt() end, "siege/trail")
end

function Alarm.IsOn() return map ~= nil end

-- hall and watchtower are buildings of Home; over() is called when the raiders are gone
function Alarm.Ring(townMap, hall, watchtower, over)
  if Alarm.IsOn() then return end
  map, tower, onOver = townMap, watchtower, over
  goal = map:GetBuildingCenterPos(hall.x, hall.y, 3)
  sound("horn")
  Facing.SetHours(F2Util.SetDirectionVector3)
  BuildRoleUtil.EnterIn()
  for i, cell in ipairs(GATE) do
    local raider = setmetatable({ gid = FIRST_GID + i - 1, posx = cell[1], posy = cell[2], hp = HIT_POINTS }, Raider)
    raider.ctrl, raider.goal = raider, map:GetBuildingCenterPos(hall.x + 3, hall.y + 2 * (i - 1), 1)
    Alarm.raiders[i] = raider
    BuildRoleUtil.ShowRoleIcon(raider.gid, true)
    BuildRoleUtil.CreateOneSoldier(raider.gid, raider)
  end
  tower.AttackDone = shoot
  BuildF2Util.BuildingPlayAttack(tower.gid, 1, SHOT_PERIOD)
end

-- Ends the alarm; also called when the player leaves the town.
function Alarm.Stop()
  if not Alarm.IsOn() then return end
  BuildF2Util.BuildingStopInvoke(tower.gid)
  BuildRoleUtil.Exit()
  BuildRoleUtil.DestroyAllSoldiers()
  for _, wait in ipairs(waits) do StopTask(wait) end
  for _, raider in ipairs(Alarm.raiders) do raider.ready = false end
  Alarm.raiders, waits, map, target, tower.AttackDone = {}, {}, nil, nil, nil
end

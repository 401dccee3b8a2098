-- The first battle of a new player. No server takes part: this script tells its story.
FirstBattle = {}

local LIN_ZE, SU_WAN, GU_YAN, DEPUTY = 0x101, 0x102, 0x201, 0x202
local HERO, NPC, OWN, ENEMY = 0, 1, 1, 2
local SWEEP, HP, DEAD, HERO_STAGE = 1001, 1, 1, 1

local CAST = {
  [LIN_ZE] = { general = 101, eType = HERO, x = -2000, y = -3000, hp = 1200 },
  [SU_WAN] = { general = 102, eType = HERO, x = -6000, y = 1000, hp = 900 },
  [GU_YAN] = { general = 201, eType = NPC, x = 1000, y = -3000, hp = 600 },
  [DEPUTY] = { general = 202, eType = NPC, x = 6000, y = 1000, hp = 400 },
}

local story -- the task that tells the story

local function enlist(id)
  local part = CAST[id]
  return Battle.Register(BattleUnit.Hero {
    unitID = id, eType = part.eType, state = 0, hp = part.hp, anger = 0, pos = { x = part.x, y = part.y },
    general = { id = part.general, level = 1, skill = {} },
  })
end

local function say(id, text)
  FightUtil.ShowChatText(id, text)
  Battle.Pass(1.8)
  FightUtil.SetChatShow(id, false)
end

-- Starts a hero's entrance. The hero itself comes when the host says that its entrance effect plays.
local function call(id)
  local part = CAST[id]
  local entrance = { npcID = part.general, side = id < GU_YAN and OWN or ENEMY, index = id % 256, pos = { x = part.x, y = part.y } }
  LuaMessenger.Broadcast("battle.firstbattle.newhero.add.prepare.begin", { entrance })
  Battle.Pass(1)
  FightUtil.SetUnitHpMpHideOrGray(id, 1)
end

local function onEntrance(npcID, side, index) LuaMessenger.Broadcast("battle.firstbattle.newhero.add", { enlist(side * 256 + index) }) end

local function strike(attacker, target, damage)
  FightUtil.GetRole(attacker):ReleaseSkill(0, SWEEP, Vector3.New(0, 0, 0), 0, SWEEP, 0)
  Battle.Pass(0.45)
  local unit = Battle.Unit(target)
  unit.hp = unit.hp - damage
  FightUtil.OnUnitBeAttack(attacker, target, SWEEP, 0)
  FightUtil.OnUnitHpMpChange(target, HP, unit.hp, -damage)
  if unit.hp == 0 then FightUtil.OnUnitStateChange(target, DEAD) end
  Battle.Pass(0.8)
end

local function tell()
  FightUtil.OnUnitList { enlist(LIN_ZE), enlist(GU_YAN) }
  Wait.For(function() return FightUtil.GetRoleTrans(LIN_ZE) ~= nil and FightUtil.GetRoleTrans(GU_YAN) ~= nil end)
  Battle.stage = HERO_STAGE
  FightUtil.OnBattleStageChange(HERO_STAGE, 0)
  Battle.Pass(0.8)
  say(GU_YAN, "此路是我开！")
  strike(GU_YAN, LIN_ZE, 300)
  call(DEPUTY)
  say(DEPUTY, "大哥，我来助你！")
  call(SU_WAN)
  say(SU_WAN, "将军莫慌！")
  strike(LIN_ZE, GU_YAN, 300)
  strike(LIN_ZE, GU_YAN, 300)
  story = nil
  Battle.Quit()
end

function FirstBattle.Play() story = StartTask(tell) end

-- Ends the story. The host leaves the scene 3.5 s later.
function FirstBattle.End()
  if story then StopTask(story) end
  story = nil
  LuaMessenger.Broadcast("battle.firstbattle.end", {})
end

LuaMessenger.AddListener("battle.firstbattle.newhero.add.prepare.end", onEntrance)
LuaMessenger.AddListener("scene.first.battle.quit.begin", function() FightUtil.ShowChatText(LIN_ZE, "雁回关，守住了！") end)

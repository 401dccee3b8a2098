-- The course of a battle: from the server's announcement through loading, stages, pause and speed to the way back.
Battle = {
  running = false,
  stage = 0, -- 1 heroes, 2 formations
  paused = false,
  speed = 1,
  canSkill = false, -- the server waits for the player to tap a hero
}

local PANEL, LOADING_PANEL = "fuben/BattleCopyFightMain", "denglujiemian/Loading"
local RESULT = "stBattleResultUserCmd"
local STAGE_BEGINS = 0
local FIRST_BATTLE = 9 -- the battle type that the host starts by itself, without the server
local CAMERA_X = 5 -- the host puts the camera five units to the left of this x

local map -- the row of MapConfig
local preloading = false
local isFirstBattle = false
local pausedByFocus = false
local isDecided = false

function Battle.Sound(name) LuaMessenger.Broadcast("audio.play.sound", { name, 0 }) end

local function playMusic(name) LuaMessenger.Broadcast("audio.play.bg", { name }) end

-- Asks the server for a battle; the answer is the battle's announcement.
function Battle.Challenge() CmdHandler.Send("stChallengeNPCUserCmd") end

local function begin(battleType, dupId)
  map = ConfigAsset.Get("MapConfig", ConfigAsset.Get("DupConfig", dupId).map)
  isFirstBattle = battleType == FIRST_BATTLE
  Battle.running, Battle.stage, Battle.paused, Battle.speed = true, 0, false, 1
  Battle.canSkill, pausedByFocus, isDecided = false, false, false
  playMusic("bgm_battle")
  BattlePlayer.Begin()
end

local function start(info)
  if Battle.running then return end
  begin(info.battleType, info.dupId)
  FightUtil.StartScene(info.battleType, info.dupId, map.id, 1, 1, info.battleId)
end

local function onEnter(info)
  if info.tp == FIRST_BATTLE and not Battle.running then begin(info.tp, info.dupID) end
  if not Battle.running then return end
  UI.Show(PANEL)
  UI.Show(LOADING_PANEL)
end

-- Places the camera, which the host has only turned, and starts the preload.
local function onMapLoaded(success, name)
  if not Battle.running or name ~= map.file then return end
  if success ~= 1 then return Battle.Quit() end
  CameraCtrl.Instance:SetCameraPos(CAMERA_X, map.RotateY)
  CameraCtrl.Instance:SetBaseFieldOfView(map.Fov)
  CombatTime.Start()
  LuaMessenger.Broadcast("BATTLE_START_LOAD_HERO", {})
  preloading = true
  FightUtil.PreloadRes(table.concat(BattlePlayer.preload, ","))
end

local function onPreloaded()
  if not preloading then return end
  preloading = false
  if isFirstBattle then return FirstBattle.Play() end
  CmdHandler.Send("stBattleLoadCompleteUserCmd")
end

local function onUnitsLoaded()
  if Battle.running then UI.Hide(LOADING_PANEL) end
end

function Battle.SetPaused(paused)
  if not Battle.running or paused == Battle.paused then return end
  Battle.paused = paused
  CombatTime.PauseCombat(paused)
  FightUtil.OnBattlePause(paused)
  if paused then BattlePlayer.Hold("pause") else BattlePlayer.Release("pause") end
end

-- The host calls these two when the window loses the focus and gets it back. A pause that the player has set stays on.
function CombatSceneHandle.pauseBattle()
  pausedByFocus = pausedByFocus or not Battle.paused
  Battle.SetPaused(true)
end

function CombatSceneHandle.continueBattle()
  if pausedByFocus then Battle.SetPaused(false) end
  pausedByFocus = false
end

-- For tasks: waits for seconds of battle time, which stops in a pause, or until the battle is over.
function Battle.Pass(seconds)
  while seconds > 0 and Battle.running do
    Wait.Frame()
    if not Battle.paused then seconds = seconds - Time.deltaTime end
  end
end

function Battle.SetSpeed(speed)
  Battle.speed = speed
  FightUtil.SetScale(speed)
end

-- Asks the server for the main skill of a hero whose rage is full.
function Battle.UseSkill(unit)
  if unit.anger < unit.angerMax then return MessageBox.ShowLableTips("怒气未满") end
  if Battle.paused then return MessageBox.ShowLableTips("请先继续战斗") end
  if not Battle.canSkill or BattlePlayer.Next() then return end
  Battle.canSkill = false
  CmdHandler.Send("stBattleUseSkillUserCmd", { unitID = unit.unitID })
end

function Battle.Quit()
  if not Battle.running then return end
  Battle.running, preloading = false, false
  BattlePlayer.End()
  UI.Hide(PANEL)
  if isFirstBattle then return FirstBattle.End() end
  UI.Show(LOADING_PANEL)
  FightUtil.QuitScene(true)
end

-- Called after a login. The server forgets a battle with the connection, so a battle whose result it had not sent yet would wait for ever.
function Battle.Resume()
  if not Battle.running or isFirstBattle or isDecided or BattlePlayer.IsQueued(RESULT) then return end
  Battle.Quit()
  MessageBox.ShowLableTips("连接中断，战斗已结束")
end

local function onQuitComplete()
  if Battle.running then return end
  playMusic("bgm_court")
  Place.Back()
end

-- Asks for one battle of a statistics run. The host counts its replay, which therefore never arrives here.
function CombatSceneHandle.SendGmBattle(videoID) CmdHandler.Send("stGetVideo", { videoID = tonumber(videoID) or 0 }) end

CmdHandler.On("stBattleInfoUserCmd", start)

BattlePlayer.On(RESULT, function() isDecided = true end)

BattlePlayer.On("stBattleStageChangeUserCmd", function(message)
  if message.change == STAGE_BEGINS then
    Battle.stage = message.stage
    Battle.Sound("horn")
    CombatTime.OnBattling(true)
  end
  FightUtil.OnBattleStageChange(message.stage, message.change)
end)

LuaMessenger.AddListener("scene.enter.battle.scene", onEnter)
LuaMessenger.AddListener("scene.loader.loaded", onMapLoaded)
LuaMessenger.AddListener("model.preload.success", onPreloaded)
LuaMessenger.AddListener("battle.role.load.end", onUnitsLoaded)
LuaMessenger.AddListener("scene.quite.complete", onQuitComplete)
LuaMessenger.AddListener("scene.first.battle.quit.end", function() UI.Show(LOADING_PANEL) end)
LuaMessenger.AddListener("scene.enter.main.scene", onQuitComplete) -- the end of a quit that names a panel, as the first battle's does

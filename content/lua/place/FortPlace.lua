-- The siege of the Blackrock fort: the player's choices and taps, and the recording. The battle itself is in siege/SiegeRules.
require "siege/SiegeRules"
local json = require "cjson"

FortPlace = Place.New { title = "黑石寨", isSiege = true }
local this = FortPlace

local MAP, LEVEL, BATTLE_ID, SIEGE_VIDEO = "heishi", 1, 1, 12
local CHOICES = {
  { kind = "lancers", text = "枪兵 ×4", hint = "点击寨外的沙地，枪兵从那里进攻" },
  { kind = "archers", text = "林泽与弓兵", hint = "点击寨外的沙地，林泽从那里进攻" },
  { kind = "catapult", text = "投石车", hint = "点击要砸的建筑" },
}
local DRAG_PER_SIZE = 0.1852 -- dragCoeff over the camera's size, with which the ground follows the pointer
local PROPS_LAYER = 1
local PROPS = {
  fort_tent = { { 7, 11 }, { 11, 7 } },
  fort_banner = { { 6, 17 }, { 17, 6 }, { 6, 9 }, { 9, 6 } },
}

local chosen, isReplay, limitFlash
local begin

local function askForReplay() CmdHandler.Send("stGetVideo", { videoID = BATTLE_ID }) end

local function showButtons()
  local buttons = {}
  for i, choice in ipairs(CHOICES) do
    local isOpen = not (isReplay or Siege.over or Siege.Used(choice.kind))
    local function choose()
      chosen = choice
      PlaceHud.SetHint(choice.hint)
      showButtons()
    end
    buttons[i] = { choice.text, isOpen and choose or nil, color = not isOpen and "stone" or chosen == choice and "red" or "jade" }
  end
  if Siege.over then
    buttons[4] = { "回放", askForReplay, color = "jade" }
    buttons[5] = { "再战", function() begin() end, color = "red" }
  end
  PlaceHud.SetButtons(buttons)
end

local function flashLimit()
  if limitFlash then StopTask(limitFlash) end
  limitFlash = StartTask(function()
    this.map:SetSkillLimitFlash(true)
    Wait.Seconds(0.7)
    this.map:SetSkillLimitFlash(false)
  end)
end

local function onTap(x, y, _, _, isLanding)
  if not chosen then return end
  if chosen.kind ~= "catapult" and not isLanding then return flashLimit() end
  Siege.Order(chosen.kind, x, y)
  chosen = nil
  PlaceHud.SetHint("攻破大殿即获胜")
  showButtons()
end

local function sendRecording()
  local recording = json.encode(Siege.orders)
  F2Util.GetData(BATTLE_ID, recording)
  F2Util.SendVideoData(BATTLE_ID, 0, 0, 1, SIEGE_VIDEO, recording)
end

local function onOver(result)
  chosen = nil
  PlaceHud.SetHint(result == "won" and "黑石寨已破！" or "全军覆没，再战一场吧")
  showButtons()
  if not isReplay then sendRecording() end
end

local function putProps()
  this.map:AddObjLayer(PROPS_LAYER, "props,0,1,0,0,nil")
  for sprite, cells in pairs(PROPS) do
    for _, cell in ipairs(cells) do
      F2Util.AddTree(this.map:PosToKey(cell[1], cell[2]), 1, PROPS_LAYER, cell[1], cell[2], 1, sprite, 0, 0)
    end
  end
end

local function stop()
  if limitFlash then StopTask(limitFlash) end
  chosen, limitFlash = nil, nil
  F2Util.ExitMap()
end

function begin(recording)
  stop()
  isReplay = recording ~= nil
  this.map:Init(MAP, LEVEL)
  this.map:SetClickCallback(onTap)
  putProps()
  Siege.Start(this.map, onOver, recording)
  PlaceHud.SetHint(isReplay and "战斗回放" or "先选一支部队")
  showButtons()
end

-- The server's answer to askForReplay. It may come late, when the player fights again already.
function F2ReplayData.SetDecomData(text)
  if Place.name == "fort" and Siege.over then begin(json.decode(text)) end
end

local function playMusic(name) LuaMessenger.Broadcast("audio.play.bg", { name }) end

local function update(seconds)
  this.view.dragCoeff = DRAG_PER_SIZE * this.camera.OrthographicSize
  Siege.Update(seconds)
end

function this.Enter()
  playMusic("bgm_battle")
  Facing.SetHours(F2Util.SetDirectionVector3)
  begin()
  this.map:CameraMove(0, 11, 11)
  UpdateBeat:Add(update)
end

this.IsReady = Siege.IsBuilt

-- Sends the recording again: what was sent while the connection was lost has not arrived.
function this.Resume()
  if Siege.over and not isReplay then sendRecording() end
end

function this.Leave()
  UpdateBeat:Remove(update)
  stop()
  playMusic("bgm_court")
end

-- Returns the screen point of a cell, of the building with that name, or of "landing".
function this.Screen(what)
  local x, y = Place.Cell(what == "landing" and "19,9" or what)
  local building = Siege.Building(what)
  if building then x, y = building.posx + 1, building.posy + 1 end
  return x and Place.Project(this.camera, Vector3.New(this.map:GridToWorldPos(x, y)))
end

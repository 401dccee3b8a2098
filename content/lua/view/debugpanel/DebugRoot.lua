-- The developer panel behind the debug button. The host loads it for every player, and shows the button to developers.
DebugRoot = Panel()
local this = DebugRoot

local function toggle(object) object:SetActive(not object.ActiveSelf) end

local function toggleRate() LuaMessenger.Broadcast(this.fpsText.ActiveSelf and "close.fps.tips" or "open.fps.tips", {}) end

local function toggleBundles()
  local profiler = GameObject.Find("gameroot"):GetComponent("ResProfiler")
  if profiler then profiler.Enabled = not profiler.Enabled else GameObjectUtil.AddResProfiler() end
end

local filming = false

local function toggleMovie()
  filming = not filming
  this.recorder:SetActive(true) -- the recorder makes its folders only when it becomes active
  this.recorder:SendMessage(filming and "StartRecord" or "StopRecord")
  MessageBox.ShowLableTips(filming and "开始录屏" or "正在生成影片")
end

function this.ToggleMenu() toggle(this.menu) end

function this.ToggleLog() this.gameObject:SendMessage("isShowMsg") end

-- The menu's buttons by the names under which the template binds them. Each also closes the menu.
local ACTIONS = {
  log = this.ToggleLog,
  fps = toggleRate,
  bundles = toggleBundles,
  loads = function() toggle(this.loadProfiler) end,
  clicks = function() UI.Show("UITest/GuideSettingPanel") end,
  movie = toggleMovie,
  photo = function() UI.Show("UITest/PhotoPanel") end,
  statistics = function() UI.Show("UITest/StatisticsPanel") end,
  firstBattle = function() this.firstBattle:SendMessage("OnClick") end,
}

function this.Awake(lb)
  lb:AddClick(this.button, this.ToggleMenu)
  for name, action in pairs(ACTIONS) do
    lb:AddClick(Bound(this, name), function()
      this.menu:SetActive(false)
      action()
    end)
  end
end

-- Wakes the function keys, and feeds the battle window from the next battle on.
function this.StartTools()
  LuaMessenger.Broadcast("RecordGuide", {})
  BattleDebug.on = true
end

-- The host calls this when F5 has taken a picture for the next problem report.
function this.OncheckF5Send() end

-- The first panel: who plays, and where.
LoginPanel = Panel()
local this = LoginPanel
local zones, zone = {}, 1

function this.Awake(lb)
  lb:AddClick(this.start, this.OnStart)
  this.account.OnReturn:AddListener(this.OnStart)
  lb:AddClick(this.zone, this.OnZone)
  LuaMessenger.AddListener("sdk.login.success", this.OnAccount)
end

-- Applies the sound switches. The host's audio is ready only a frame after the first panel, and knows only the stored volumes.
function this.Start()
  Settings.Apply(Settings.MUSIC)
  Settings.Apply(Settings.SOUND)
  LuaMessenger.Broadcast("audio.play.bg", { "bgm_court" })
  this.music.IsOn = Settings.IsOn(Settings.MUSIC)
end

function this.Show()
  zones = Zones.All()
  zone = 1
  -- the zone's number, not its place: the list may have lost a line
  for i, one in ipairs(zones) do
    if one.zid == LuaUtil.GetString("zone") then zone = i end
  end
  local last = LuaUtil.GetString("account")
  this.account.Text = last ~= "" and last or "demo"
  this.status.text = ""
  this.ShowZone()
end

function this.ShowZone()
  this.zoneText.text = zones[zone].zid .. " 区  " .. zones[zone].name
end

function this.OnZone()
  zone = zone % #zones + 1
  this.ShowZone()
end

function this.OnStart()
  local account = string.match(this.account.Text, "^%s*(.-)%s*$")
  if account == "" then return MessageBox.ShowLableTips("请输入账号") end
  LuaUtil.SetString("account", account)
  LuaUtil.SetString("zone", zones[zone].zid)
  this.status.text = "正在连接服务器…"
  SDKFactory.getInterface:Login(0)
end

-- Called when the host has taken the account.
function this.OnAccount(account) Net.Start(account, zones[zone]) end

function this.ToggleMusic() Settings.Switch(Settings.MUSIC, this.music.IsOn) end

function this.OnClose()
  LuaMessenger.RemoveListener("sdk.login.success", this.OnAccount)
end

require "service/Zones"

-- The first panel: who plays, and where.
LoginPanel = {}
local this = LoginPanel
local zones = {}
local zone, lines = 1, {}

function this.Awake(lb)
  lb:AddClick(this.start, this.OnStart)
  lb:AddClick(this.zone, this.OnZone)
  LuaMessenger.AddListener("LOG_UPDATE", this.OnLog)
end

-- the host's sound is ready a frame after the first panel
function this.Start()
  LuaMessenger.Broadcast("audio.play.bg", { "bgm_court" })
end

function this.Show()
  zones = Zones.All()
  lines = {}
  this.logBack:SetActive(false)
  local last = LuaUtil.GetString("USER_ACCNAME")
  if last and last ~= "" then this.account.Text = last end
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
  local account = this.account.Text
  if account == "" then return MessageBox.ShowLableTips("请输入账号") end
  Net.Start(account, zones[zone])
end

-- the last lines of the connection's log; a listener of a host event returns nothing, else the event ends here
function this.OnLog(text)
  lines[#lines + 1] = this.OneLine(text)
  if #lines > 4 then table.remove(lines, 1) end
  this.logBack:SetActive(true)
  this.log.text = table.concat(lines, "\n")
end

function this.OneLine(text)
  local line = string.match(text, "^[^\r\n]*")
  if #line <= 46 then return line end
  -- between two characters, not inside one
  return string.gsub(string.sub(line, 1, 46), "[\194-\244][\128-\191]*$", "") .. "…"
end

function this.ToggleMusic()
  LuaMessenger.Broadcast("musick.open", { this.music.IsOn })
end

function this.OnClose()
  LuaMessenger.RemoveListener("LOG_UPDATE", this.OnLog)
end

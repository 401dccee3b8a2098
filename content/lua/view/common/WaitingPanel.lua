-- The player can only wait, or go.
WaitingPanel = {}
local this = WaitingPanel

function this.Awake(lb)
  lb:AddClick(this.leave, function() LuaMessenger.Broadcast("restart.game", {}) end)
end

function this.Show(text) this.info.text = text end

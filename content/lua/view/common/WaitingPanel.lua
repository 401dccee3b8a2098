-- The panel of a lost connection: the player can only wait, or leave.
WaitingPanel = Panel()
local this = WaitingPanel

function this.Awake(lb)
  lb:AddClick(this.leave, Net.Back)
end

function this.Show(text) this.info.text = text end

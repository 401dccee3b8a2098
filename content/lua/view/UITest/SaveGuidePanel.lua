-- Asks for the name of a recording. The host's SaveScript saves it and hides the sheet; the dialog closes with it.
SaveGuidePanel = Panel()
local this = SaveGuidePanel

function this.Awake(lb)
  lb:AddClick(this.save, function() lb:OnClose() end)
  lb:AddClick(this.close, function() lb:OnClose() end)
end

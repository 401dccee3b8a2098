-- Explains the recorder's keys, lets a stopped recording go on, and writes the click records.
GuideSettingPanel = Panel()
local this = GuideSettingPanel

function this.Awake(lb)
  lb:AddClick(this.close, function() lb:OnClose() end)
  lb:AddClick(this.resume, function()
    lb:OnClose()
    LuaMessenger.Broadcast("guideSetting", { "", "" })
    UI.Show("newplayerGuide/NewPlayerGirlTest")
  end)
  lb:AddClick(this.write, function()
    lb:OnClose()
    MessageBox.ShowLableTips(("已写入 log/test_%d.xml"):format(RecordPlayerAction.WriteData()))
  end)
end

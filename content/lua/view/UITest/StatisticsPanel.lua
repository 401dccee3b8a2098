-- Asks for a run of battles. The host's StatisticsStarter reads the two fields and starts it.
StatisticsPanel = Panel()
local this = StatisticsPanel

function this.Awake(lb)
  lb:AddClick(this.start, function()
    this.gameObject:SendMessage("StartRun")
    MessageBox.ShowLableTips("统计结果将写入日志")
    lb:OnClose()
  end)
  lb:AddClick(this.close, function() lb:OnClose() end)
end

-- The tap game runs by itself; the script only closes it.
TapGame = Panel()

function TapGame.Awake(lb)
  lb:AddClick(TapGame.close, function() lb:OnClose() end)
end

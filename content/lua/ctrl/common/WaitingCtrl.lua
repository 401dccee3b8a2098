WaitingCtrl = Dialog { winType = 5, layerType = 4, keepBetweenScene = 1 }
function WaitingCtrl.OnCreate(text) WaitingPanel.Show(text) end

MainUICtrl = Dialog { winType = 1, layerType = 1, ismainui = 1, keepBetweenScene = 1 }
function MainUICtrl.OnCreate() MainUI.Show() end

NewPlayerGirlTestCtrl = Dialog { winType = 1, layerType = 4, keepBetweenScene = 1 }
function NewPlayerGirlTestCtrl.OnCreate() NewPlayerGirlTest.Show() end

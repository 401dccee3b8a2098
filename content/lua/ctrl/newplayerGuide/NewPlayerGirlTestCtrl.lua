NewPlayerGirlTestCtrl = Dialog { winType = 5, layerType = 4, keepBetweenScene = 1 }
function NewPlayerGirlTestCtrl.OnCreate() NewPlayerGirlTest.Show() end

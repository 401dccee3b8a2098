LoadingCtrl = Dialog { winType = 1, layerType = 4 }
function LoadingCtrl.OnCreate() LoadingPanel.Show() end

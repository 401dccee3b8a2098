LoginCtrl = Dialog { winType = 1, layerType = 2 }
function LoginCtrl.OnCreate() LoginPanel.Show() end

DevicePanelCtrl = Dialog { winType = 5 }
function DevicePanelCtrl.OnCreate() DevicePanel.Show() end

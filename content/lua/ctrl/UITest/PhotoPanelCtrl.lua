PhotoPanelCtrl = Dialog { winType = 5 }
function PhotoPanelCtrl.OnCreate() PhotoPanel.Show() end

BagPanelCtrl = Dialog { winType = 3, layerType = 2 }
function BagPanelCtrl.OnCreate() BagPanel.Show() end

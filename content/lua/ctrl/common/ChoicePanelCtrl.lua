ChoicePanelCtrl = Dialog { winType = 3, layerType = 2 }
function ChoicePanelCtrl.OnCreate(choice) ChoicePanel.Show(choice) end

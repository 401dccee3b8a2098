SaveGuidePanelCtrl = Dialog { winType = 5 }
function SaveGuidePanelCtrl.OnCreate() SaveGuidePanel.sheet:SetActive(true) end

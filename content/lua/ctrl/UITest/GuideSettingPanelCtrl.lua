GuideSettingPanelCtrl = Dialog { winType = 5 }

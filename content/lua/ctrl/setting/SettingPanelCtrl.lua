SettingPanelCtrl = Dialog { winType = 2, winType2_bgColor = 1 }

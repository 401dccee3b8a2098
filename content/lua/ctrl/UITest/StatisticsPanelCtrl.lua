StatisticsPanelCtrl = Dialog { winType = 5 }

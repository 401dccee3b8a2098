UIDemoCtrl = Dialog { winType = 5 }

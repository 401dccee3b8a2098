TapGameCtrl = Dialog { winType = 5 }

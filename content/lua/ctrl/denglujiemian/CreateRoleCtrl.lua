CreateRoleCtrl = Dialog { winType = 1, layerType = 1 }

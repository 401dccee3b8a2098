SelectRoleCtrl = Dialog { winType = 1, layerType = 2 }
function SelectRoleCtrl.OnCreate(characters) SelectRolePanel.Show(characters) end

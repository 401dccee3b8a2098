LianJiCtrl = Dialog { winType = 1, layerType = 2 }

function LianJiCtrl.OnCreate(targets) LianJi.Show(targets) end

ActivityDescViewCtrl = Dialog { winType = 3, layerType = 2 }
function ActivityDescViewCtrl.OnCreate() ActivityDescView.Show() end

HeroPanelCtrl = Dialog { winType = 1, layerType = 2, fullscreen = 1 }
function HeroPanelCtrl.OnCreate() HeroPanel.Show() end

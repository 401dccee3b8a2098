PlaceHudCtrl = Dialog { winType = 1, layerType = 1 }
function PlaceHudCtrl.OnCreate(place) PlaceHud.Show(place) end

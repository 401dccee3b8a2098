BattleWinViewCtrl = Dialog { winType = 1, layerType = 2 }

function BattleWinViewCtrl.OnCreate(result) BattleWinView.Show(result) end

ChatMainCtrl = Dialog { winType = 4 }
function ChatMainCtrl.OnCreate() ChatMain.Show() end

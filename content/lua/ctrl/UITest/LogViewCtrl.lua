-- This dialog never opens: asking for it shows or hides the log in the debug root, where it collects lines from the start.
LogViewCtrl = Dialog { winType = 5 }

function LogViewCtrl.CanOpen()
  DebugRoot.ToggleLog()
  return false
end

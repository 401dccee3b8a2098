-- The log collects from the start, so it is a part of the debug root. Asking for this dialog shows or hides the log there.
LogViewCtrl = Dialog { winType = 5 }

function LogViewCtrl.CanOpen()
  DebugRoot.ToggleLog()
  return false
end

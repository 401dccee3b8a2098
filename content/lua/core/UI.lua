-- Opening and closing dialogs by name.
UI = {}

function UI.Show(name, data)
  local request = ShowDialogData.New()
  request.data = data
  ReportBIToolsUtil.onReportUiStartCounter(name, "open")
  LuaMessenger.Broadcast("ui.show.dialog", { name, request })
end

-- Opens a dialog above another, which hides its following effects and canvas models. The window stack gives the covered dialog the focus
-- back when the new one closes.
function UI.ShowAbove(covered, name, data)
  UI.Show(name, data)
  UIController.Layer():getUICtrl(covered):OnBlur()
end

function UI.Hide(name)
  LuaMessenger.Broadcast("lua.ui.hide.dialog", { name })
end

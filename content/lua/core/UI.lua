-- Opening and closing dialogs by name.
UI = {}

function UI.Show(name, data)
  local request = ShowDialogData.New()
  request.data = data
  ReportBIToolsUtil.onReportUiStartCounter(name, "open")
  LuaMessenger.Broadcast("ui.show.dialog", { name, request })
end

function UI.Hide(name)
  LuaMessenger.Broadcast("lua.ui.hide.dialog", { name })
end

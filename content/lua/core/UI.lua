-- Opening and closing dialogs by name.
UI = {}

function UI.Show(name, data)
  local request = ShowDialogData.New()
  request.data = data
  LuaMessenger.Broadcast("ui.show.dialog", { name, request })
end

function UI.Hide(name)
  LuaMessenger.Broadcast("lua.ui.hide.dialog", { name })
end

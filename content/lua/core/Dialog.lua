-- The controller table of a dialog, with every function that the host asks for: a dialog without CanOpen never opens.
-- settings: winType, layerType, fullscreen, ismainui, keepBetweenScene, ...
function Dialog(settings)
  return {
    GetConfig = function() return settings end,
    CanOpen = function() return true end,
    OnCreate = function() end,
    OnHide = function() end,
    DisplayPanel = function() end,
  }
end

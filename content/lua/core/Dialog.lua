-- The controller table of a dialog, with every function that the host asks for: a dialog without CanOpen never opens.
-- settings: winType, layerType, fullscreen, ismainui, keepBetweenScene, ...
function Dialog(settings)
  return {
    GetConfig = function() return settings end,
    CanOpen = function() return true end,
    GetPanelName = function() end, -- nil: the panel is named like the dialog
    OnCreate = function() end,
    OnHide = function() end,
    DisplayPanel = function() end,
  }
end

-- The table of a panel's script, with what the host calls on every panel.
function Panel(fields)
  local panel = { Awake = function() end, Start = function() end, OnClose = function() end }
  for name, value in pairs(fields or {}) do panel[name] = value end
  return panel
end

-- The table of a tab page's script: a panel that is also told when it is switched on and off.
function Page() return Panel { OnTabOn = function() end, OnTabOff = function() end } end

-- Returns what the template binds under a computed name, or raises an error: AddClick passes over nil, and the content check can only
-- follow names that are written out.
function Bound(panel, name) return panel[name] or error("the template binds nothing as '" .. name .. "'", 2) end

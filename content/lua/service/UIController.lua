-- What the host asks of the interface as a whole.
UIController = {}
local layer

function UIController.Init(uiLayer) layer = uiLayer end
function UIController.Layer() return layer end
-- The host calls this only for developers.
function UIController.SetDebugShow() DebugRoot.StartTools() end
function UIController.setApplicationFocus() end
function UIController.Getbattle1loadType() return 1 end
-- Returns the kind of place, then a flag for the hero battle and two for the siege.
function UIController.getcurScene() return Place.kind, Battle.running, Place.isSiege, false end
function UIController.getcurMainUIScene() return Place.kind end
function UIController.GetLuaMem() return collectgarbage("count") end

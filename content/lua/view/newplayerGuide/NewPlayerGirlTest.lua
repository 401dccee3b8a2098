-- The guide's figure while clicks are recorded. The recorder asks for its position at each click.
NewPlayerGirlTest = Panel()
local this = NewPlayerGirlTest

local function tellPosition() LuaMessenger.Broadcast("GetGirlPosBack", { this.figure.Transform }) end

function this.OnClose() LuaMessenger.RemoveListener("GetGirlPos", tellPosition) end

function this.Show()
  this.OnClose() -- removes the listener first: F4 may show this panel twice
  LuaMessenger.AddListener("GetGirlPos", tellPosition)
end

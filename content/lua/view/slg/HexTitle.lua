-- The name of something on the hexagonal map.
HexTitle = Panel()
HexTitle.__index = HexTitle

function HexTitle.New() return setmetatable({}, HexTitle) end

-- side: "own", "foe" or "free"
function HexTitle:Show(name, side)
  self.label.text = name
  LuaUtil.SetImage(self.plate, "slg/city", "plate_" .. side)
end

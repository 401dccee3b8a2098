-- The name of something on the hexagonal map.
HexTitle = Panel()
HexTitle.__index = HexTitle

function HexTitle.New() return setmetatable({}, HexTitle) end

-- The player's data: every field of the server's last record. A field that has fallen to 0 is absent from the record and still reads as 0;
-- copied with pairs it would keep its old value.
local record = { name = "", level = 0, moneys = {} }
Player = setmetatable({}, { __index = function(_, field) return record[field] end })

-- the indices of the currencies in the server's list
Player.COIN, Player.JADE, Player.FOOD, Player.STONE = 3, 6, 7, 8

function Player.Init()
  CmdHandler.On("stMainUserDataUserCmd", function(m) record = m.data end)
end

-- The model of the hero whom the player has chosen.
function Player.Model() return ConfigAsset.Get("HeroConfig", Player.face).model end

function Player.money(kind) return Player.moneys[kind] or 0 end

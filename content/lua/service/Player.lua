-- The player's data, as the server has sent it.
Player = { name = "", level = 0, moneys = {} }

-- the indices of the currencies in the server's list
Player.COIN, Player.JADE, Player.FOOD, Player.STONE = 3, 6, 7, 8

function Player.Init()
  CmdHandler.On("stMainUserDataUserCmd", function(m)
    for key, value in pairs(m.data) do Player[key] = value end
  end)
end

-- The model of the hero whom the player has chosen.
function Player.Model() return ConfigAsset.Get("HeroConfig", Player.face).model end

function Player.money(kind) return Player.moneys[kind] or 0 end

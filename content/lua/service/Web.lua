-- The web services of the sample server: reports, notice pictures, head icons and voice messages.
Web = {}

-- Fills the addresses of the web services that the update server has not given. Loose content never asks that server.
function Web.Init()
  local function offer(name, address)
    if (GameConfig[name] or "") == "" then GameConfig[name] = address end
  end
  local settings = Zones.Settings()
  offer("srvListUrl", ("http://%s:%s"):format(settings.server or "127.0.0.1", settings.web or 9180))
  local address = GameConfig.srvListUrl
  offer("biReportUrl", address)
  offer("handIconReportUrl", address .. "/")
  offer("RobothandIconReportUrl", address .. "/")
  offer("voiceUrl", address .. "/voice")
end

-- The head icons that have arrived, by player. Whoever is shown again wears them while the server is asked whether they are still right.
local heads = {}
local HERALD = "herald"

-- Calls back with the sprite of a player's own picture, or without an id with the herald's: at once with the one that is known, and again
-- with the server's answer. Without a picture there is no callback.
function Web.HeadIcon(playerId, arrived)
  local who = playerId or HERALD
  local function answer(_, _, _, sprite, ok)
    if ok ~= "true" then return end
    heads[who] = sprite
    arrived(sprite)
  end
  if heads[who] then arrived(heads[who]) end
  if playerId then
    LuaMessenger.Broadcast("get_handicon", { { userid = playerId, zone = ChannelConstant.zone, myid = Player.id, force = false, callback = answer } })
  else
    LuaMessenger.Broadcast("get_handicon_npc", { { userid = HERALD, callback = answer } })
  end
end

-- Fetches the head icons that the chat shows first.
function Web.FetchHeads()
  Web.HeadIcon(Player.id, function() end)
  Web.HeadIcon(nil, function() end)
end

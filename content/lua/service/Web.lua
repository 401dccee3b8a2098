-- The web services of the sample server: reports, notice pictures, head icons and voice messages.
Web = {}

-- Sets the addresses of the web services. They normally come from the update server, which loose content never asks.
function Web.Init()
  local settings = Zones.Settings()
  local address = ("http://%s:%s"):format(settings.server or "127.0.0.1", settings.web or 9180)
  GameConfig.srvListUrl = address
  GameConfig.biReportUrl = address
  GameConfig.handIconReportUrl = address .. "/"
  GameConfig.RobothandIconReportUrl = address .. "/"
  GameConfig.voiceUrl = address .. "/voice"
end

-- Calls back with the sprite of a player's own picture, or without an id with the herald's. Without a picture there is no callback.
function Web.HeadIcon(playerId, arrived)
  local function answer(_, _, _, sprite, ok)
    if ok == "true" then arrived(sprite) end
  end
  if playerId then
    LuaMessenger.Broadcast("get_handicon", { { userid = playerId, zone = ChannelConstant.zone, myid = Player.id, force = false, callback = answer } })
  else
    LuaMessenger.Broadcast("get_handicon_npc", { { userid = "herald", callback = answer } })
  end
end

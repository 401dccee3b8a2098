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

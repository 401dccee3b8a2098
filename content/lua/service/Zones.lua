-- Where one can play: the list that the update check has brought, else the last one that it brought, else the one server of "server.cfg".
Zones = {}

local LAST_LIST = "servers"

function Zones.All()
  local list = Zones.Read()
  if #list > 0 then
    LuaUtil.SetString(LAST_LIST, GameConfig.serverinfos)
  elseif (GameConfig.baseUrl or "") ~= "" then
    -- the update server is down, or a page of somebody else has come in its place: the game servers may be well
    GameConfig.serverinfos = LuaUtil.GetString(LAST_LIST)
    LuaUtil.ReadServerListText()
    list = Zones.Read()
  end
  if #list > 0 then return list end
  local settings = Zones.Settings()
  for id, name in ipairs { "雁回关", "新关" } do
    list[id] = { zid = tostring(id), name = name, ip = settings.server or "127.0.0.1", port = tonumber(settings.port or 9101) }
  end
  return list
end

function Zones.Read()
  local list = {}
  for id = 1, 20 do
    local line = LuaUtil.readTextForServerList(tostring(id))
    local name, ip, port = string.match(line, "([^,]+),([^,]+),(%d+)")
    if name then list[#list + 1] = { zid = tostring(id), name = name, ip = ip, port = tonumber(port) } end
  end
  return list
end

function Zones.Settings()
  local settings = {}
  local file = io.open(LuaUtil.GetPersisitPath() .. "/server.cfg")
  if not file then return settings end
  for line in file:lines() do
    local key, value = string.match(line, "^%s*(%w+)%s*=%s*(.-)%s*$")
    if key then settings[key] = value end
  end
  file:close()
  return settings
end

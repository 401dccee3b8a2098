-- The way in: account, character, game; and what the player is told when it breaks.
Net = {}
local state, chosen = "off", nil
local created -- the character that is being made, as it was sent to the server
local tries = 0 -- attempts to reconnect
local isPlaying = false -- the chosen character has entered before, and a login only brings it back

-- the codes are those of LOGINRESULT in the catalogue
local WAITING = 13
local refusals = {
  [1] = "客户端版本过低，请更新", [2] = "账号或密码不对", [3] = "账号正在使用中", [4] = "账号已被停用", [5] = "服务器正在维护",
  [12] = "登录已经过期，请重新登录", [14] = "服务器已满，请稍后再试",
}
local kicks = { [0] = "你的账号已在其他地方登录！", [1] = "你的账号已被GM踢出！" }

function Net.state() return state end

function Net.Init()
  CmdHandler.On("stUserInfoUserCmd", Net.OnCharacters)
  CmdHandler.On("stServerReturnLoginFailedCmd", function(m) Net.OnRefused(m.byReturnCode, m.myPos) end)
  CmdHandler.On("stGateReturnLoginFailedCmd", function(m) Net.OnRefused(m.byReturnCode, 0) end)
  CmdHandler.On("stKickOutUserCmd", Net.OnKick)
  CmdHandler.On("stEndOfInitDataDataUserCmd", Net.OnEntered)
  LuaMessenger.AddListener("server.reconnecting", Net.OnLost)
end

-- zone: { zid, ip, port }
function Net.Start(account, zone)
  chosen, state = nil, "login"
  Chat.Open(account)
  LuaMessenger.Broadcast("ui.start.login", { { str = account, zid = zone.zid, ip = zone.ip, port = zone.port } })
end

function Net.OnCharacters(m)
  local isBack = state == "out"
  -- sent at once: the host logs in again every ten seconds until it gets this event
  LuaMessenger.Broadcast("socket.server.connect.success", {})
  Net.StopWaiting()
  for _, character in ipairs(m.charInfo) do
    if character.id == chosen or (created and character.name == created.strUserName) then return Net.Enter(character.id) end
  end
  state = "choose"
  -- whoever was making a character when the connection broke goes on with it; the server may have missed the request
  if isBack and Place.name == "create" and #m.charInfo == 0 then
    if created then CmdHandler.Send("stCreateSelectUserCmd", created) end
    return
  end
  isPlaying = false
  UI.Show("denglujiemian/SelectRole", m.charInfo)
end

function Net.Enter(id)
  chosen, created = id, nil
  CmdHandler.Send("stLoginSelectUserCmd", { charNo = id })
end

-- The new character enters as soon as the server lists it. face: a row of HeroConfig
function Net.Create(name, face, sex)
  created = { strUserName = name, charType = 1, sex = sex, face = face }
  CmdHandler.Send("stCreateSelectUserCmd", created)
end

function Net.HidePanels()
  UI.Hide("denglujiemian/Login")
  UI.Hide("denglujiemian/SelectRole")
end

function Net.OnEntered()
  state = "in"
  Net.HidePanels()
  if isPlaying then Place.Resume() else Place.Back() end
  isPlaying = true
  Web.FetchHeads()
  Battle.Resume()
end

-- Called at each of the host's attempts to reconnect.
function Net.OnLost()
  tries = tries + 1
  -- a connection lost during play is mostly back after one try, too soon for the panel to be read
  if tries > 1 or state == "login" then UI.Show("common/Waiting", (chosen and "连接中断，正在重连" or "连不上服务器，正在重试") .. "（第 " .. tries .. " 次）") end
  state = "out"
end

function Net.StopWaiting()
  tries = 0
  UI.Hide("common/Waiting")
end

-- place: how many wait before the player; 0 if the server does not say
function Net.OnRefused(code, place)
  if code == WAITING then
    LuaMessenger.Broadcast("SERVER_CONNECT_QUEUEING", {})
    return MessageBox.ShowLableTips("正在排队" .. (place > 0 and "，前面还有 " .. place .. " 人" or ""))
  end
  Net.Leave("refused")
  MessageBox.ShowOK(refusals[code] or "登录失败（" .. code .. "）", Net.Back)
end

-- the host shows its own box for the reasons it knows
function Net.OnKick(m)
  Net.Leave("kicked")
  if not kicks[m.reason] then MessageBox.ShowOK("与服务器的连接已断开", Net.Back) end
end

-- Goes back to the first panel. The host logs in once a run, so the game restarts.
function Net.Back() LuaMessenger.Broadcast("switch.accout", { false }) end

function Net.Leave(why)
  state, chosen = why, nil
  Net.StopWaiting()
  LuaMessenger.Broadcast("net.closesocket", {})
end

-- Messages of the server: received ones go to the function registered for their class, sent ones are made of plain tables.
local pb = require "pb"
require "core/HostHooks"
require "core/Dialog"
require "core/UI"
require "core/Host"
require "battle/BattlePlayer"
require "service/Zones"
require "service/Web"
require "service/Chat"
require "service/Settings"
require "service/Downloads"
require "place/Places"
require "place/Facing"
require "service/Net"
require "service/Player"
require "service/Bag"
require "service/Heroes"
require "service/NoticeManager"
require "service/RecordPlayerAction"

CmdHandler = {}
local handlers = {}

function CmdHandler.Init()
  Web.Init()
  Chat.Init()
  Settings.Init()
  Net.Init()
  Place.Init()
  BattlePlayer.Init()
  Player.Init()
end

-- commands of which the host need not make copies for scripts: none
function CmdHandler.GetExcludeCmd() return "" end

function CmdHandler.On(class, handler) handlers[class] = handler end

function CmdHandler.OnRecvCmd(cmd, param, body)
  local class = pb.class(cmd, param)
  local handler = class and handlers[class]
  if handler then handler(pb.decode(class, body)) end
end

-- category and number of a class stand in every message of it, also in an empty one
local numbers = {}

function CmdHandler.Send(class, fields)
  local number = numbers[class]
  if not number then
    number = pb.decode(class, "")
    numbers[class] = number
  end
  local message = ByteCmd.New()
  message.cmdVal, message.paramVal = number.byCmd, number.byParam
  message:WriteBuffer(pb.encode(class, fields or {}))
  LuaMessenger.Broadcast("server.send.cmd", { message })
end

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

-- Returns the commands of which the host need not make copies for scripts: none.
function CmdHandler.GetExcludeCmd() return "" end

-- The empty message of a class, which tells its category and number. Fails for a class that the catalogue does not have.
local blanks = {}

local function blankOf(class)
  blanks[class] = blanks[class] or pb.decode(class, "")
  return blanks[class]
end

-- Returns whether the class has this field: pb ignores an unknown name, but fails when a real field's value is a function.
local function isField(class, name) return not pcall(pb.encode, class, { [name] = isField }) end

-- Makes it an error to read a name that is no field of the class; an absent record or absent bytes still read as nil.
local function guardReading(class, message)
  local default = getmetatable(message).__index
  return setmetatable(message, {
    __index = function(_, name)
      local value = default(message, name)
      if value == nil and not isField(class, name) then error(class .. " has no field '" .. tostring(name) .. "'", 2) end
      return value
    end,
  })
end

-- Returns the path of a value of the script's table that is missing when the encoded body is read back; nil if none is.
local function lostField(given, sent)
  for name, value in pairs(given) do
    if sent[name] == nil then return name end
    local inner = type(value) == "table" and lostField(value, sent[name])
    if inner then return name .. "." .. inner end
  end
end

function CmdHandler.On(class, handler)
  blankOf(class)
  handlers[class] = handler
end

function CmdHandler.OnRecvCmd(cmd, param, body)
  local class = pb.class(cmd, param)
  local handler = class and handlers[class]
  if handler then handler(guardReading(class, pb.decode(class, body))) end
end

function CmdHandler.Send(class, fields)
  fields = fields or {}
  local blank = blankOf(class)
  local body = pb.encode(class, fields)
  local lost = lostField(fields, pb.decode(class, body))
  if lost then error(class .. " has no field '" .. lost .. "'", 2) end
  local message = ByteCmd.New()
  message.cmdVal, message.paramVal = blank.byCmd, blank.byParam
  message:WriteBuffer(body)
  LuaMessenger.Broadcast("server.send.cmd", { message })
end

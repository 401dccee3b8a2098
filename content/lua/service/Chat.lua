-- The world channel: its latest lines, and the codes in them. "[笑]" is an emoji and "[#1]" an item.
Chat = {}
local WORLD, KEPT_LINES = 1, 50
local VOICE_SECONDS = 4 -- for the voice service to answer

local voiceAwaited = false

Chat.EMOJI = { ["笑"] = "e3", ["怒"] = "nu2", ["心"] = "xin2" }

-- { name, id, text }; the lines of the system have no name. An account's history has the lines of all its characters
Chat.lines = {}

local function add(line)
  table.insert(Chat.lines, line)
  if #Chat.lines > KEPT_LINES then table.remove(Chat.lines, 1) end
end

-- The sample server sends nobody's lines but the player's own.
local function receive(name, text)
  add { name = name, id = Player.id, text = text }
  ChatManager.GetInst():SetChatInfo(ChatInfo.New(Player.id or 0, name or "", 0, text, tostring(LuaUtil.GetTime())))
  if Chat.onChanged then Chat.onChanged() end
end

function Chat.Init()
  CmdHandler.On("stChannelChatUserCmd", function(m) receive(m.pstrName, m.pstrChat) end)
  CmdHandler.On("stSysChatUserCmd", function(m) receive(nil, m.pstrChat) end)
  LuaMessenger.AddListener("send.msg.ex", function() voiceAwaited = false end)
end

-- The host keeps the lines of each account on this computer.
function Chat.Open(account)
  ChatManager.uesrname = account
  Chat.lines = { { text = "欢迎来到雁回关[笑] 今日登录可领取[#1]，点击物品可查看详情。" } }
  for _, info in ipairs(ChatManager.GetInst():GetAllChatInfo():ToTable()) do
    add { name = info._name ~= "" and info._name or nil, id = info._id, text = info._chatstr }
  end
end

-- Starts recording a voice line. The host sends the line when the voice service has understood it.
function Chat.StartVoice()
  local recorder, message = MicroPhoneInput.getInstance(), ChatMsg.New()
  message.sendType, message.fromId, message.toUserName = WORLD, Player.id, Player.name
  recorder:Init()
  recorder:Login(tostring(Player.id))
  recorder:StartRecord(tostring(Player.id), ChannelConstant.zone, "", message)
end

-- Ends the recording and shows a tip if no line follows: the host is silent when there is no microphone, or the service has not understood.
function Chat.StopVoice()
  voiceAwaited = true
  MicroPhoneInput.getInstance():StopRecord()
  StartTask(function()
    Wait.Seconds(VOICE_SECONDS)
    if voiceAwaited then MessageBox.ShowLableTips("没有听清，请检查麦克风") end
  end)
end

-- The words, the seconds and the address of a spoken line; nil for a written one.
function Chat.Voice(text) return text:match "^(.*)VOICE_KQ(%d+)VOICE_KQ(.*)$" end

function Chat.Send(text) CmdHandler.Send("stChannelChatUserCmd", { dwType = WORLD, pstrName = Player.name, pstrChat = text }) end

-- A player's text for a label that reads tags: those that the player has typed are made harmless.
function Chat.Plain(text) return (text:gsub("<", "＜")) end

-- A line as a label shows it. Tags come from codes only.
function Chat.Markup(text, fontSize)
  text = Chat.Plain(text)
  local words, seconds = Chat.Voice(text)
  if words then return ("<a href=voice><color=#356357>▶ 语音 %s″</color></a>  %s"):format(seconds, words) end
  return (text:gsub("%[([^%[%]]+)%]", function(code)
    if Chat.EMOJI[code] then return ("<quad img=emoji.%s size=%d />"):format(Chat.EMOJI[code], fontSize + 8) end
    local id = tonumber(code:match "^#(%d%d?%d?%d?)$")
    local item = id and ConfigAsset.Get("ObjectConfig", id)
    return item and ("<a href=item_%d><color=#b8402f>[%s]</color></a>"):format(id, item.name)
  end))
end

-- The world channel: its latest lines, and the codes in them. "[笑]" is an emoji and "[#1]" an item.
Chat = {}
local WORLD, KEPT_LINES = 1, 50

Chat.EMOJI = { ["笑"] = "e3", ["怒"] = "nu2", ["心"] = "xin2" }

-- { name, text }; the lines of the system have no name
Chat.lines = { { text = "欢迎来到雁回关[笑] 今日登录可领取[#1]，点击物品可查看详情。" } }

local function add(line)
  table.insert(Chat.lines, line)
  if #Chat.lines > KEPT_LINES then table.remove(Chat.lines, 1) end
  if Chat.onChanged then Chat.onChanged() end
end

function Chat.Init()
  CmdHandler.On("stChannelChatUserCmd", function(m) add { name = m.pstrName, text = m.pstrChat } end)
  CmdHandler.On("stSysChatUserCmd", function(m) add { text = m.pstrChat } end)
end

function Chat.Send(text) CmdHandler.Send("stChannelChatUserCmd", { dwType = WORLD, pstrName = Player.name, pstrChat = text }) end

-- A line as a label shows it. Tags come from codes only: those that a player has typed are made harmless.
function Chat.Markup(text, fontSize)
  text = text:gsub("<", "＜")
  return (text:gsub("%[([^%[%]]+)%]", function(code)
    if Chat.EMOJI[code] then return ("<quad img=emoji.%s size=%d />"):format(Chat.EMOJI[code], fontSize + 8) end
    local id = tonumber(code:match "^#(%d%d?%d?%d?)$")
    local item = id and ConfigAsset.Get("ObjectConfig", id)
    return item and ("<a href=item_%d><color=#b8402f>[%s]</color></a>"):format(id, item.name)
  end))
end

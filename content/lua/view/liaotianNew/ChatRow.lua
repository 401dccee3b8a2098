-- One line of the chat.
ChatRow = Panel()
ChatRow.__index = ChatRow

function ChatRow.New() return setmetatable({}, ChatRow) end

local function showItem(link)
  local item = ConfigAsset.Get("ObjectConfig", tonumber(link:match "^item_(%d+)$"))
  MessageBox.ShowContext("", "<color=#b8402f>" .. item.name .. "</color>\n" .. item.desc)
end

function ChatRow:Awake() self.words.onHrefClick:AddListener(showItem) end

function ChatRow:Show(line, fontSize)
  self.sender.text = line.name or "系统"
  LuaUtil.SetImage(self.face, line.name and "portraits" or "mainui", line.name and "lin_ze" or "chat")
  self.words.FontSize = fontSize
  self.words.text = Chat.Markup(line.text, fontSize)
end

-- One line of the chat.
ChatRow = Panel()
ChatRow.__index = ChatRow

function ChatRow.New() return setmetatable({}, ChatRow) end

local function showItem(link)
  local item = ConfigAsset.Get("ObjectConfig", tonumber(link:match "^item_(%d+)$"))
  MessageBox.ShowContext("", "<color=#b8402f>" .. item.name .. "</color>\n" .. item.desc)
end

function ChatRow:Awake()
  self.words.onHrefClick:AddListener(function(link)
    if link ~= "voice" then return showItem(link) end
    local _, _, address = Chat.Voice(self.line.text)
    MicroPhoneInput.getInstance():PlayRecord(address)
  end)
end

function ChatRow:Show(line, fontSize)
  self.line = line
  self.sender.text = line.name or "系统"
  LuaUtil.SetImage(self.face, "mainui", "chat") -- until the head icon is there
  Web.HeadIcon(line.name and line.id, function(sprite)
    if self.line == line and not IsNull(self.face) then self.face.Sprite = sprite end
  end)
  self.words.FontSize = fontSize
  self.words.text = Chat.Markup(line.text, fontSize)
end

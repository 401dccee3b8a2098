-- The chat: the lines of the world channel, and a field to write one.
ChatMain = Panel()
local this = ChatMain

function this.Awake(lb)
  lb:AddClick(this.close, function() lb:OnClose() end)
  lb:AddClick(this.send, this.OnSend)
  this.input.OnReturn:AddListener(function()
    this.OnSend()
    this.input:Activate()
  end)
  for button, code in pairs { smile = "[笑]", anger = "[怒]", heart = "[心]", item = "[#1]" } do
    lb:AddClick(this[button], function() this.input.Text = this.input.Text .. code end)
  end
end

function this.Show()
  Chat.onChanged = this.Fill
  this.Fill()
end

function this.Fill()
  local size = Settings.CHAT_SIZES[Settings.ChatSize() + 1].size
  for i, row in ipairs(this.list:UpdateItems(#Chat.lines)) do row.tb:Show(Chat.lines[i], size) end
  -- the rows know their heights only after a layout
  LuaUtil.ForceRebuildLayoutImmediate(this.scroll.Content)
  this.scroll.VerticalNormalizedPosition = 0
end

function this.OnSend()
  local text = this.input.Text:match "^%s*(.-)%s*$"
  if text == "" then return MessageBox.ShowLableTips("请输入内容") end
  Chat.Send(text)
  this.input.Text = ""
end

function this.OnClose() Chat.onChanged = nil end

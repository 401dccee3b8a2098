-- The chat: the lines of the world channel, and a field to write one.
ChatMain = Panel()
local this = ChatMain

local recording

-- Called when a voice recording starts or ends, also when the host ends it by itself.
local function onRecording(on)
  recording = on
  this.voiceLabel.text = on and "说完了" or "语音"
end

-- Appends a code and focuses the field again: the tap has taken the keyboard from it.
local function append(code)
  this.input.Text = this.input.Text .. code
  this.input:Activate()
  this.input.CaretPosition = #this.input.Text -- to the end: the length in bytes is at least that in characters
end

function this.Awake(lb)
  lb:AddClick(this.voice, function()
    if recording then Chat.StopVoice() else Chat.StartVoice() end
  end)
  lb:AddClick(this.close, function() lb:OnClose() end)
  lb:AddClick(this.send, this.OnSend)
  this.input.OnReturn:AddListener(function()
    this.OnSend()
    this.input:Activate()
  end)
  for button, code in pairs { smile = "[笑]", anger = "[怒]", heart = "[心]", item = "[#1]" } do
    lb:AddClick(Bound(this, button), function() append(code) end)
  end
end

function this.Show()
  Chat.onChanged = this.Fill
  LuaMessenger.AddListener("audio.sound.status", onRecording)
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

function this.OnClose()
  if recording then Chat.StopVoice() end
  LuaMessenger.RemoveListener("audio.sound.status", onRecording)
  Chat.onChanged = nil
end

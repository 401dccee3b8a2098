-- Volumes, the size of the chat's letters and the notch, over the blurred scene.
SettingPanel = Panel()
local this = SettingPanel

-- the controls get their stored values before anybody listens
local function wireChannel(channel, switch, slider, number)
  switch.IsOn = Settings.IsOn(channel)
  slider.Value = Settings.Volume(channel)
  number.text = slider.Value
  switch.OnValueChanged:AddListener(function(on) Settings.Switch(channel, on) end)
  slider.OnValueChanged:AddListener(function(volume)
    number.text = volume
    Settings.SetVolume(channel, volume)
  end)
end

function this.Awake(lb)
  for _, way in ipairs { this.close, this.outside } do lb:AddClick(way, function() lb:OnClose() end) end
  lb:AddClick(this.device, function()
    lb:OnClose()
    UI.Show("UITest/DevicePanel")
  end)
  lb:AddClick(this.downloads, function()
    lb:OnClose()
    Downloads.Open()
  end)
  lb:AddClick(this.workbench, function()
    lb:OnClose()
    UI.Show("UITest/UIDemo")
  end)
end

function this.Start()
  wireChannel(Settings.MUSIC, this.music, this.musicVolume, this.musicNumber)
  wireChannel(Settings.SOUND, this.sound, this.soundVolume, this.soundNumber)

  for _, option in ipairs(Settings.CHAT_SIZES) do this.chatSize:AddOption(option.name) end
  this.chatSize.Value = Settings.ChatSize()
  this.chatSize:RefreshShownValue()
  this.chatSize.OnValueChanged:AddListener(Settings.SetChatSize)

  this.notch.IsOn = GameConfig.isLiuHai
  this.notch.OnValueChanged:AddListener(Settings.SetNotch)
end

-- What the player has chosen in the settings panel; it is kept between runs.
Settings = {}

-- The host reads the stored volume of a channel whenever its event switches the channel on.
Settings.MUSIC = { volume = "systemMusic", quiet = "quiet", event = "musick.open" }
Settings.SOUND = { volume = "systemVolume", quiet = "quietSound", event = "system.volume" }

Settings.CHAT_SIZES = { { name = "标准", size = 20 }, { name = "较大", size = 24 }, { name = "特大", size = 28 } }

function Settings.Init()
  if LuaUtil.GetInt("notch") == 1 then GameConfig.isLiuHai = true end
end

function Settings.IsOn(channel) return LuaUtil.GetInt(channel.quiet) == 0 end

function Settings.Apply(channel) LuaMessenger.Broadcast(channel.event, { Settings.IsOn(channel) }) end

function Settings.Switch(channel, on)
  LuaUtil.SetInt(channel.quiet, on and 0 or 1)
  Settings.Apply(channel)
end

-- Returns the channel's volume, from 0 to 100.
function Settings.Volume(channel) return Prefs.GetInt(channel.volume) end

function Settings.SetVolume(channel, volume)
  Prefs.SetInt(channel.volume, volume)
  Settings.Apply(channel)
end

-- Returns the index of the chat's font size, from 0 as a dropdown counts.
function Settings.ChatSize() return LuaUtil.GetInt("chatSize") end

function Settings.SetChatSize(index) LuaUtil.SetInt("chatSize", index) end

function Settings.SetNotch(on)
  LuaUtil.SetInt("notch", on and 1 or 0)
  GameConfig.isLiuHai = on
  LuaMessenger.Broadcast("CHANGE_LIUHAI_ORIENTATION", {})
end

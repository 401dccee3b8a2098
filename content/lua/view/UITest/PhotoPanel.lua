-- Tries the device's photo requests, which the host's TestPhoto makes. The photo comes back as an event.
PhotoPanel = Panel()
local this = PhotoPanel

local function onPhoto(picture)
  if not picture then return end
  this.picture.Texture = picture
  this.picture:SetNativeSize()
  this.picture.GameObject:SetActive(true)
end

function this.Awake(lb)
  lb:AddClick(this.close, function() lb:OnClose() end)
end

function this.Show() LuaMessenger.AddListener("OPEN_PHOTO_BACK", onPhoto) end

function this.OnClose() LuaMessenger.RemoveListener("OPEN_PHOTO_BACK", onPhoto) end

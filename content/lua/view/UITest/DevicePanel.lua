-- Reads a QR code: the one that it shows, one from a picture file, or one before the camera.
DevicePanel = Panel()
local this = DevicePanel

local function onRead(text) this.result.text = "牒上写着：" .. text end

function this.Awake(lb)
  lb:AddClick(this.close, function() lb:OnClose() end)
  lb:AddClick(this.sample, function() this.scanner:OpenPhotoBack(this.code.Texture) end)
  -- the scanner handles these two buttons by itself, and reports only a code that it has read
  this.scanner.photoBtn.OnClick:AddListener(function() this.result.text = "请在系统的窗口里选一张带二维码的图片。" end)
  this.scanner.cameraBtn.OnClick:AddListener(function() this.result.text = "把二维码对准相机；若无画面，请接上相机。" end)
end

function this.Show()
  this.result.text = "出示关牒上的二维码。"
  LuaMessenger.AddListener("LOAD_QRCODE_OK", onRead)
end

function this.OnClose() LuaMessenger.RemoveListener("LOAD_QRCODE_OK", onRead) end

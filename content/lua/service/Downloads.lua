-- The panel that fetches the deferred packs during play. The panel is no dialog: it stays on the screen until all packs are stored.
Downloads = {}

function Downloads.Open()
  if not IsNull(kq.view.ResDownManager.instance) then return end
  local panel = kq.res.AssetLoader2.Instance:LoadUI("prefab/resdown.vaskel", "ResDown", GameObject)
  panel:GetComponent(kq.view.ResDownManager):Init()
  panel.Transform:SetParent(UGUIUtil.uiroot, false)
end

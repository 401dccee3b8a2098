LoadingPanel = Panel()
local this = LoadingPanel

function this.Show()
  this.bar.Value = 1
  this.info.text = "正在载入…"
end

-- The host calls this with the name of the dialog that has arrived.
function this.onHideLoading() UI.Hide("denglujiemian/Loading") end

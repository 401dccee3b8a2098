LoadingPanel = Panel()
local this = LoadingPanel

function this.Show()
  this.bar.Value = 1
  this.info.text = "正在载入…"
end

-- the host names the dialog that has arrived
function this.onHideLoading() UI.Hide("denglujiemian/Loading") end

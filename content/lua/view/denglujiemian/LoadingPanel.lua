LoadingPanel = Panel()
local this = LoadingPanel

-- Nobody knows how far a load has come, so the bar slows down the longer it takes, and is never full.
local ALMOST, SECONDS, OUT_EXPO = 0.95, 4, 18

function this.Show()
  local bar = this.bar
  bar.Value = 0
  Tween.Value(function() return bar.Value end, function(value) bar.Value = value end, ALMOST, SECONDS):Ease(OUT_EXPO):Unscaled():Owner(bar)
  this.info.text = "正在载入…"
end

-- The host calls this with the name of the dialog that has arrived.
function this.onHideLoading() UI.Hide("denglujiemian/Loading") end

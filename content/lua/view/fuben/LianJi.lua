-- The panel over a cinematic: the skill's name, the count of its hits, and the button that skips it.
LianJi = Panel()
local this = LianJi

local PUNCH, SETTLE_SPEED = 1.4, 3

local targets, shown, scale

-- targetCount: the units that each strike hits
function this.Show(targetCount)
  targets = targetCount or 1
  this.title.text = Battle.cinematic and Battle.cinematic.name or ""
end

local function refresh(dt)
  local hits = Battle.cinematic and Battle.cinematic.strikes * targets or shown
  if hits ~= shown then
    shown, scale = hits, PUNCH
    this.count.text = tostring(hits)
    this.combo:SetActive(hits > 0)
  end
  scale = math.max(1, scale - SETTLE_SPEED * dt)
  this.combo.Transform.LocalScale = Vector3.New(scale, scale, 1)
end

function this.Awake(lb)
  targets, shown, scale = 1, 0, 1
  lb:AddClick(this.skip, Battle.SkipCinematic)
  UpdateBeat:Add(refresh)
end

function this.OnClose() UpdateBeat:Remove(refresh) end

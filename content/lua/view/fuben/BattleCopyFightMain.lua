-- The panel over the battlefield: the strength of both sides, the player's heroes with their rage, the bag, speed, pause and the way out.
-- The panel reads the units every frame, so nobody has to tell it of a change.
BattleCopyFightMain = Panel()
local this = BattleCopyFightMain

local OWN, ENEMY, HERO_BUTTONS = 1, 2, 2
local STAGE_NAMES = { [0] = "列阵", "将战", "兵战" }
local FILL_SPEED = 1.5 -- whole bars a second

local PROMPT_HEIGHT, PROMPT_BOB = 146, 5

local heroes -- the unit of each hero button
local loot -- the pieces that the bag shows

local function approach(bar, part, dt)
  local step = FILL_SPEED * dt
  bar.FillAmount = math.max(bar.FillAmount - step, math.min(bar.FillAmount + step, part))
end

local function strengthOf(side)
  local left, whole = 0, 0
  for _, unit in ipairs(Battle.AllUnits()) do
    if unit.unitSide == side then left, whole = left + unit.hp, whole + unit.hpMax end
  end
  return whole > 0 and left / whole or 1
end

local function showHero(index, unit, dt)
  local name = "hero" .. index
  if heroes[index] ~= unit then
    heroes[index] = unit
    this[name]:SetActive(true)
    LuaUtil.SetImage(this[name .. "Face"], "portraits", unit.row.model)
    this[name .. "Name"].text = unit.row.name
  end
  approach(this[name .. "Rage"], math.min(unit.anger / unit.angerMax, 1), dt)
  local ready = unit.anger >= unit.angerMax and unit.hp > 0
  this[name .. "Ready"]:SetActive(ready)
  if ready and Battle.canSkill then
    this.prompt.Rect.AnchoredPosition = Vector2.New(this[name].Rect.AnchoredPosition.x, PROMPT_HEIGHT + PROMPT_BOB * math.sin(Time.time * 6))
  end
end

local function showLoot()
  if loot == Battle.loot then return end
  loot = Battle.loot
  this.lootCount.text = tostring(loot)
  this.bag.Transform.LocalScale = Vector3.New(1.3, 1.3, 1)
  Tween.Scale(this.bag.Transform, Vector3.New(1, 1, 1), 0.25)
end

local function refresh(dt)
  approach(this.ownBar, strengthOf(OWN), dt)
  approach(this.enemyBar, strengthOf(ENEMY), dt)
  local shown = 0
  for _, unit in ipairs(Battle.AllUnits()) do
    if unit.unitSide == OWN and not unit.isSoldier and shown < HERO_BUTTONS then
      shown = shown + 1
      showHero(shown, unit, dt)
    end
  end
  showLoot()
  this.prompt:SetActive(Battle.canSkill)
  this.stage.text = STAGE_NAMES[Battle.stage] or ""
  this.speedLabel.text = Battle.speed == 1 and "×1" or "×2"
  this.pauseLabel.text = Battle.paused and "继续" or "暂停"
  this.hint.text = Battle.paused and "战斗已暂停" or "怒气满时，点击武将头像"
  this.hintPlate:SetActive(Battle.paused or not Battle.caster) -- the name of a main skill rises to where the hint stands
end

function this.Awake(lb)
  heroes, loot = {}, 0
  for index = 1, HERO_BUTTONS do
    this["hero" .. index]:SetActive(false)
    lb:AddClick(Bound(this, "hero" .. index), function() Battle.UseSkill(heroes[index]) end)
  end
  lb:AddClick(this.speed, function() Battle.SetSpeed(Battle.speed == 1 and 2 or 1) end)
  lb:AddClick(this.pause, function() Battle.SetPaused(not Battle.paused) end)
  lb:AddClick(this.quit, Battle.Quit)
  UpdateBeat:Add(refresh)
end

function this.OnClose() UpdateBeat:Remove(refresh) end

-- The roster: the hero whose card rests in the middle of the row is shown, and is the context of the tabs' pages.
HeroPanel = Panel()
local this = HeroPanel
local ROW, MOUNT = "heroes", "pony"
local ZERO, ONE, UNTURNED = Vector3.New(0, 0, 0), Vector3.New(1, 1, 1), Quaternion.New(0, 0, 0, 1)
local FIRST_YAW, DEGREES_PER_PIXEL, RIDER_SCALE = 155, 0.6, 0.8
local cards, current, yaw, shown

local function facing() return Rotations.Euler(Vector3.New(0, yaw, 0)) end

-- Shows the hero's model, on foot or mounted. Each tab page calls this for the model that it wants.
function this.ShowFigure(hero, mounted)
  if shown and shown.hero == hero and shown.mounted == mounted then return end
  shown = { hero = hero, mounted = mounted }
  if mounted then
    this.figure:ShowModelHasHorse("role/" .. hero.model, MOUNT, ZERO, ONE * RIDER_SCALE, facing())
  else
    this.figure:Show2("role/" .. hero.model, ZERO, ONE, facing())
  end
end

local function arm(model) model:GetComponent(BindPoint):LoadWeaps(shown.hero.weapon) end

local function turn(drag)
  yaw = yaw - drag.Delta.x * DEGREES_PER_PIXEL
  local body = this.figure._horsetarget or this.figure._target
  if body then body.LocalRotation = facing() end
end

function this.Start()
  local effects = UIEffectLayer.instance
  this.figure:ShowSub("effect/E_UI_stand", this.feet, ZERO, ONE, UNTURNED, nil, "")
  effects:Add("effect/E_UI_card_glow", this.glow, this.row.GameObject, ZERO, ONE, UNTURNED)
  effects:Add("effect/E_UI_twinkle", effects:AddStub(this.ring.GameObject, ZERO, ONE, UNTURNED), ZERO, ONE, UNTURNED)
end

local function choose(index)
  if index == current then return end
  current, yaw = index, FIRST_YAW
  local hero = Heroes.all[index]
  for i, card in ipairs(cards) do card.tb.shade:SetActive(i ~= index) end
  this.heroName.text = hero.name
  this.heroTitle.text = hero.title
  this.level.text = hero.level
  this.ring.FillPercent = hero.progress
  this.tabs.context = hero
  this.tabs:ShowTab(this.tabs.curTab)
end

local function onStop(row, index)
  if row == ROW then choose(index) end
end

function this.Awake(lb)
  this.title.heading.text = "武将"
  lb:AddClick(this.title.back, function() lb:OnClose() end)
  lb:AddClick(this.bag, function() UI.ShowAbove("heroes/HeroPanel", "bag/BagPanel") end)
  this.figure.onload = arm
  this.drag.ondrag = turn
end

function this.Show()
  shown = nil
  Heroes.FetchModels { "horse/" .. MOUNT }
  for _, hero in ipairs(Heroes.all) do Heroes.Fetch(hero) end
  cards, current = this.cards:UpdateItems(#Heroes.all), nil
  for i, card in ipairs(cards) do card.tb:Show(i) end
  this.cards:CenterInit(this.cards.GameObject, ROW)
  this.row:CenterOnClick(-1) -- centres the first card: the index counts from -1 while the row's "reduction" is 0
  LuaMessenger.AddListener("SCROLLRECT_ITEMSELECT", onStop)
  choose(1)
end

function this.OnClose() LuaMessenger.RemoveListener("SCROLLRECT_ITEMSELECT", onStop) end

-- The roster: the hero whose card rests in the middle of the row is shown, and is the context of the tabs' pages.
HeroPanel = Panel()
local this = HeroPanel
local ROW = "heroes"
local cards, current

local function choose(index)
  if index == current then return end
  current = index
  local hero = Heroes.all[index]
  for i, card in ipairs(cards) do card.tb.shade:SetActive(i ~= index) end
  LuaUtil.SetImage(this.figure, "standing", hero.model)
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
end

function this.Show()
  cards, current = this.cards:UpdateItems(#Heroes.all), nil
  for i, card in ipairs(cards) do card.tb:Show(i) end
  this.cards:CenterInit(this.cards.GameObject, ROW)
  this.row:CenterOnClick(-1) -- counts from -1 in a row without reduction
  LuaMessenger.AddListener("SCROLLRECT_ITEMSELECT", onStop)
  choose(1)
end

function this.OnClose() LuaMessenger.RemoveListener("SCROLLRECT_ITEMSELECT", onStop) end

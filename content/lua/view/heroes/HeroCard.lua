-- One card of the roster's row.
HeroCard = Panel()
HeroCard.__index = HeroCard

function HeroCard.New() return setmetatable({}, HeroCard) end

function HeroCard:Awake(lb)
  lb:AddClick(self.gameObject, function() HeroPanel.row:ResetTargetIndex(self.index - 1) end)
end

function HeroCard:Show(index)
  local hero = Heroes.all[index]
  self.index = index
  LuaUtil.SetImage(self.face, "portraits", hero.model)
  self.heroName.text = hero.name
end

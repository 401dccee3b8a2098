-- One card of the roster's row.
HeroCard = Panel()
HeroCard.__index = HeroCard

function HeroCard.New() return setmetatable({}, HeroCard) end

function HeroCard:Show(hero, onClick)
  LuaUtil.SetImage(self.face, "portraits", hero.model)
  self.heroName.text = hero.name
  self.lb:AddClick(self.gameObject, onClick)
end

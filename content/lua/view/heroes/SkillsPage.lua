-- A hero's skill tree.
SkillsPage = Page()
local this = SkillsPage

function this.Start()
  for _, branch in ipairs(this.branches) do branch:Draw() end
end

function this.OnTabOn(_, hero)
  HeroPanel.ShowFigure(hero, true)
  for i, name in ipairs(hero.skills) do this.names[i].text = name end
end

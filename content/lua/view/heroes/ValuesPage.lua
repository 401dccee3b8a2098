-- A hero's six values as a radar chart, the first at the top and the others clockwise.
ValuesPage = Page()
local this = ValuesPage
local RADIUS = 124

function this.OnTabOn(_, hero)
  HeroPanel.ShowFigure(hero, false)
  for i, value in ipairs(hero.values) do
    local angle, reach = math.rad(60 * (i - 1)), RADIUS * value / 100
    Tween.MoveLocal(this.handles[i].Transform, Vector3.New(reach * math.sin(angle), reach * math.cos(angle), 0), 0.25)
    this.labels[i].text = ("%s <color=#8E2C28FF>%d</color>"):format(Heroes.VALUES[i], value)
  end
end

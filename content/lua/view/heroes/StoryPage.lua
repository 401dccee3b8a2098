-- A hero's story.
StoryPage = Page()

function StoryPage.OnTabOn(_, hero)
  HeroPanel.ShowFigure(hero, false)
  StoryPage.story.text = hero.story
end

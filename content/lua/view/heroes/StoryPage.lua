-- A hero's story.
StoryPage = Page()

function StoryPage.OnTabOn(_, hero) StoryPage.story.text = hero.story end

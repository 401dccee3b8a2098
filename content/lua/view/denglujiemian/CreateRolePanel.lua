-- A new player picks one of two heroes and gives a name. place/CreatePlace stages the choice.
CreateRolePanel = Panel()
local this = CreateRolePanel

local CHOICES = {
  { hero = 101, sex = 1, title = "长刀镇关", story = "世代镇守雁回关的将门之后。一柄长刀冲阵在前，最擅以少敌多。", name = "林寒川" },
  { hero = 102, sex = 2, title = "神弓落雁", story = "生于山野的猎户之女。百步之外箭无虚发，一阵箭雨便可定胜负。", name = "苏映雪" },
}

local DOUBLE_CLICK = 0.3 -- seconds

local chosen -- an index of CHOICES; nil while the curtains are closed
local closedAt = 0 -- when the player last went back from a hero to the curtains

local function mark(index)
  chosen = index
  for i in ipairs(CHOICES) do this["hero" .. i].Transform:Find("Chosen").GameObject:SetActive(i == index) end
  this.hint:SetActive(index == nil)
end

local function choose(index)
  if index == chosen then return end
  local choice, before = CHOICES[index], CHOICES[chosen]
  CreatePlace.Present(ConfigAsset.Get("HeroConfig", choice.hero), not before and function() this.card:SetActive(true) end or nil)
  -- a name that the player has typed stays
  if not before or this.roleName.Text == before.name then this.roleName.Text = choice.name end
  this.title.text = choice.title
  this.story.text = choice.story
  mark(index)
end

local function back()
  if not chosen then
    -- a double click leads back to the curtains, not on to the login
    if Time.time - closedAt > DOUBLE_CLICK then Net.Back() end
    return
  end
  closedAt = Time.time
  this.card:SetActive(false)
  CreatePlace.CloseCurtains()
  mark(nil)
end

local function create()
  local name = this.roleName.Text:match("^%s*(.-)%s*$")
  if name == "" then return MessageBox.ShowLableTips("请输入姓名") end
  this.card:SetActive(false)
  Net.Create(name, CHOICES[chosen].hero, CHOICES[chosen].sex)
end

function this.Awake(lb)
  for i, choice in ipairs(CHOICES) do
    lb:AddClick(Bound(this, "hero" .. i), function() choose(i) end)
    Heroes.Fetch(ConfigAsset.Get("HeroConfig", choice.hero))
  end
  lb:AddClick(this.back, back)
  lb:AddClick(this.create, create)
  mark(nil)
end

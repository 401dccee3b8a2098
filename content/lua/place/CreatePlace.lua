-- The stage on which a new player's hero is presented. The choosing is done by the panel.
CreatePlace = Place.New { panel = "denglujiemian/CreateRole" }
local this = CreatePlace

local ORIGIN = Vector3.New(0, 0, 0)
local armed, greeting
local presented -- the model of the hero who was chosen last

-- once its model is there, the hero takes up the weapon and shows it
local function greet(hero)
  Wait.For(function() return CreateRoleUtil.rolelist[hero.model] ~= nil end)
  local rig = CreateRoleUtil.rolelist[hero.model]:GetComponent("BindPoint")
  if not armed[hero.model] then rig:LoadWeaps(hero.weapon) end
  armed[hero.model] = true
  Wait.Seconds(0.5)
  rig:skillshow()
end

local function stopGreeting()
  if greeting then StopTask(greeting) end
  greeting = nil
end

-- hero: a row of HeroConfig. opened runs when the curtains are open; without it they are open already.
function this.Present(hero, opened)
  if opened then
    CreateRoleUtil.ShowRole(hero.model, ORIGIN, opened)
    LuaMessenger.Broadcast("audio.play.sound", { "kaimen.wav", 0 })
  else
    CreateRoleUtil.ShowRoleNew(hero.model, ORIGIN)
  end
  stopGreeting()
  presented = hero.model
  greeting = StartTask(function() greet(hero) end)
end

-- The host hides the hero at once; here the hero stays until the curtains are closed.
function this.CloseCurtains()
  stopGreeting()
  local figure = CreateRoleUtil.rolelist[presented]
  CreateRoleUtil.ReturnList(function() if figure then figure:SetActive(false) end end)
  if figure then figure:SetActive(true) end
end

function this.Enter() armed = {} end

this.Leave = stopGreeting

-- Questions that walks ask about the host's objects.
Host = {}

-- The number of active children of the object with that name; 0 when there is no such object.
function Host.active(name)
  local object, count = GameObject.Find(name), 0
  if not object then return 0 end
  for i = 0, object.Transform.ChildCount - 1 do
    if object.Transform:GetChild(i).GameObject.ActiveSelf then count = count + 1 end
  end
  return count
end

-- Whether the object with that name lies within a unit of this local position.
function Host.near(name, x, y)
  local position = GameObject.Find(name).Transform.LocalPosition
  return math.abs(position.x - x) < 1 and math.abs(position.y - y) < 1
end

-- Whether that deferred pack lies in the player's folder. Downloaded files are named by the hash of their path.
function Host.stored(pack)
  local id = LuaUtil.md5("res/later/" .. pack .. ".vaskel")
  return LuaUtil.GetFileSize(LuaUtil.GetPersisitPath() .. "/" .. id:sub(1, 1) .. "/" .. id) > 0
end

local LOGIN_PAUSE = 2 -- seconds that the server gets to answer a step of the login
local nextLoginStep = 0

-- Takes the next step from the first panel into the game, in whichever zone is chosen there.
local function logIn()
  if Time.UnscaledNow < nextLoginStep then return end
  nextLoginStep = Time.UnscaledNow + LOGIN_PAUSE
  if Net.state() == "off" and LoginPanel and LoginPanel.gameObject then
    LoginPanel.OnStart()
  elseif Net.state() == "choose" and SelectRolePanel.count > 0 then
    Net.Enter(SelectRolePanel.characterId)
  elseif Net.state() == "choose" then
    Net.Create("林寒川", 101, 1)
  end
end

-- Names the place that Host.reach() leads to. The name is stored, since a restart forgets all that scripts hold.
function Host.aim(goal) Prefs.SetString("walkGoal", goal) end

-- Returns whether the player is at the goal (a place or "battle"). If not, takes one step towards it, logging in if needed; call it again.
function Host.reach(goal)
  goal = goal or Prefs.GetString("walkGoal")
  if LoadingPanel.gameObject then return false end
  if Net.state() ~= "in" then
    logIn()
    return false
  end
  if Battle.running then
    if goal ~= "battle" then Battle.Quit() end
    return goal == "battle"
  end
  if Place.name == goal then return true end
  if goal == "battle" and Place.name == "court" then
    Battle.Challenge()
  elseif Place.name then
    Place.Go(goal == "battle" and "court" or goal)
  end
  return false
end

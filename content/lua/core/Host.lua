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

-- Whether the player is in that place, or in a "battle". If not, it takes the next step there: ask again.
function Host.reach(goal)
  if GameObject.Find("Loading") then return false end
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

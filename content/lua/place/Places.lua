-- Going from place to place. A place "home" is the scene "scene/home" and the script place/HomePlace, which a LuaBehaviour in that scene
-- loads. No other script has to know of a place. docs/maps.md shows an example.
Place = {
  name = nil, -- the place that the player is in; nil on the way, and in the main panel while no place stands behind it
  kind = 1, -- the kind of place, which the host asks for: 1 court, 2 home, 3 world, 4 campaign
  isSiege = false, -- whether the place is the field of a siege, which the host asks for too
}

local GOTO, LOADED = "scene.loader.goto", "scene.loader.loaded"
local MAIN_PANEL, LOADING_PANEL, HUD = "main/MainUI", "denglujiemian/Loading", "place/PlaceHud"
local BEHIND_MAIN_PANEL = "court" -- where "back" leads
local LONGEST_WAIT = 3 -- seconds that a place gets to report that it stands

local current -- the script of Place.name
local journey -- { to, data } while a scene loads
local unveiling -- the task that waits for a place to stand

local function nothing() end

-- The table of a place's script. fields:
--   title, hint, buttons   what place/PlaceHud shows; buttons are up to five of { text, function, color = "red" | "jade" | "stone" }
--   panel                  another dialog to show instead, or false for none
--   kind, isSiege          see Place.kind and Place.isSiege
--   mainCamera             true for a 3D scene that is seen through the host's camera; else that one is off while the player is here
-- The script may define Enter(data), Leave(), Screen(what), and Resume() for when a lost connection is back. IsReady() returns whether all
-- that the player sees first has been loaded; the loading panel stays until then.
function Place.New(fields)
  local place = Panel {
    panel = HUD, kind = 1, isSiege = false, Awake = nothing, Enter = nothing, Leave = nothing, Resume = nothing, Screen = nothing,
    IsReady = function() return true end,
  }
  for key, value in pairs(fields or {}) do place[key] = value end
  return place
end

local function classOf(name) return name:gsub("^%l", string.upper) .. "Place" end

local function scriptOf(name) return rawget(_G, classOf(name)) end

-- Leaves the current place. Also runs when the host changes the scene by itself, as it does for a battle.
local function leave()
  local left = current
  current, journey, Place.name, Place.kind, Place.isSiege = nil, nil, nil, 1, false
  if unveiling then StopTask(unveiling) end
  LuaMessenger.Broadcast("ui.switch.scene", {}) -- closes the dialogs of the old scene
  UI.Hide(MAIN_PANEL)
  if not left then return end
  if not left.mainCamera then CameraCtrl.Instance:SetCameraEnable(true) end
  -- a fault in one place must not keep the player from the next
  local ok, fault = xpcall(left.Leave, debug.traceback)
  if not ok then LuaUtil.LogError(fault) end
end

-- Hides the loading panel when the place stands. A fault in the place must not keep the player behind the panel.
local function unveil(place)
  local latest = Time.UnscaledNow + LONGEST_WAIT
  local function isReady()
    local ok, answer = xpcall(place.IsReady, debug.traceback)
    if not ok then LuaUtil.LogError(answer) end
    return not ok or answer or Time.UnscaledNow > latest
  end
  unveiling = StartTask(function()
    repeat Wait.Frame() until isReady()
    UI.Hide(LOADING_PANEL)
  end)
end

local function enter(name, place, data)
  current, Place.name, Place.kind, Place.isSiege = place, name, place.kind, place.isSiege
  if not place.mainCamera then CameraCtrl.Instance:SetCameraEnable(false) end
  if place.panel then UI.Show(place.panel, place) end
  place.Enter(data)
end

local function onLoaded(success, name)
  local own = journey and journey.to == name and journey
  local place = success == 1 and scriptOf(name)
  if own then journey = nil end
  if own and place then
    unveil(place)
  elseif own then
    UI.Hide(LOADING_PANEL)
  end
  if place then
    enter(name, place, own and own.data or nil)
  elseif own and name == BEHIND_MAIN_PANEL then
    UI.Show(MAIN_PANEL)
  elseif own then
    MessageBox.ShowLableTips("此地暂时无法前往")
    Place.Back()
  end
end

function Place.Init()
  LuaMessenger.AddListener(GOTO, leave) -- hears the host's requests only
  LuaMessenger.AddListener(LOADED, onLoaded)
end

-- Goes to a place; data is passed to its Enter. Returns true, for walks.
function Place.Go(name, data)
  leave()
  journey = { to = name, data = data }
  UI.Show(LOADING_PANEL)
  LuaMessenger.Broadcast(GOTO, { name })
  return true
end

-- For buttons: returns a function that goes to the place.
function Place.WayTo(name) return function() Place.Go(name) end end

function Place.Back() return Place.Go(BEHIND_MAIN_PANEL) end

-- Called after a login that only mended a lost connection: the player stays where they are.
function Place.Resume()
  if current then current.Resume() end
end

-- The screen point of "home:6,6", as that place's Screen("6,6") returns it; nil while the player is elsewhere. Walks tap there.
function Place.screen(text)
  local name, what = text:match("^(%w+):(.*)$")
  if current and name == Place.name then return current.Screen(what) end
end

-- For a place's Screen: where a camera shows a point of the world.
function Place.Project(camera, position)
  local point = camera:WorldToScreen(position)
  return Vector2.New(point.x, point.y)
end

-- A mesh of one quad around the origin, for a backdrop. right and up reach from its middle to its edges; its texture runs from
-- uvFrom to uvTo both ways.
function Place.Quad(right, up, uvFrom, uvTo)
  local mesh = Mesh.New()
  mesh.Vertices = { -right - up, up - right, right + up, right - up }
  mesh.Uv = { Vector2.New(uvFrom, uvFrom), Vector2.New(uvFrom, uvTo), Vector2.New(uvTo, uvTo), Vector2.New(uvTo, uvFrom) }
  mesh.Triangles = { 0, 1, 2, 0, 2, 3 }
  mesh:Apply()
  return mesh
end

-- For a place's Screen: the two numbers of "6,6"; nil for any other text.
function Place.Cell(what)
  local x, y = what:match("^(-?%d+),(-?%d+)$")
  return tonumber(x), tonumber(y)
end

-- Asks the player: { title, text, buttons }, with up to four buttons as in Place.New. A button closes the panel first.
function Place.Choose(choice) UI.Show("common/ChoicePanel", choice) end

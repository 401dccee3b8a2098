-- The town centre behind the main panel. The buildings are the menu of all other places.
CourtPlace = Place.New { panel = "main/MainUI" }
local this = CourtPlace

local function chooseMap()
  Place.Choose {
    title = "书院",
    text = "案上摊着两幅舆图。主公要看哪一幅？",
    buttons = { { "天下征途", Place.WayTo "campaign" }, { "行军沙盘", Place.WayTo "march" } },
  }
end

-- The buildings, in the order of the scene's red points. A locked building answers a tap with its reason.
local BUILDINGS = {
  { id = "11", action = Place.WayTo "home" },
  { id = "12", action = Place.WayTo "world" },
  { id = "13", action = Battle.Challenge },
  { id = "14", action = Place.WayTo "fort" },
  { id = "15", action = chooseMap },
  { id = "16", action = Place.WayTo "trail" },
  { id = "17", locked = "30 级开放" },
}
local PADLOCK = "E_neicheng_weijiesuowu(Clone)"
local GIFT, GIFT_ITEM = "20", 2
local STROLLERS, STROLL_PAUSE = { 101, 102 }, 4

local visited, giftTaken = {}, false
local strolling

local function takeGift()
  if giftTaken then return end
  giftTaken = true
  this.city:StopAn()
  LuaMessenger.Broadcast("GetCityPos", { GIFT })
end

-- The host's answer to "GetCityPos".
local function onGiftPosition(point)
  Bag.Add(GIFT_ITEM, 1, Vector3.New(point.x, point.y, 0))
  Tween.Scale(this.city.AwardAn.Transform, Vector3.New(0, 0, 0), 0.25):Delay(0.6):OnComplete(function() this.city:HideAward() end)
end

local function onTap(id)
  if id == GIFT then return takeGift() end
  for _, building in ipairs(BUILDINGS) do
    if building.id == id then
      if building.locked then return MessageBox.ShowLableTips(building.locked) end
      visited[id] = true
      return building.action()
    end
  end
end

-- A sign is drawn over whatever stands before it, so it must also take its taps there: its box moves half way to the camera, which is
-- nearer than all buildings, and shrinks to look as large as before.
local function raiseBox(sign)
  local box = sign:GetComponent("BoxCollider")
  box.Center = sign:InverseTransformPoint(this.city.cam.Transform.Position) * 0.5
  box.Size = box.Size * 0.5
end

local function onCityReady()
  for index, building in ipairs(BUILDINGS) do
    local open = not building.locked
    raiseBox(GameObject.Find("C_neicheng_" .. building.id .. "_sign").Transform)
    this.city:SetOpen(building.id, open)
    this.city:SetRedPoint(index, open and not visited[building.id])
  end
  this.city:SetFire(true)
  if not giftTaken then this.city:showAward() end
end

-- Gives a strolling hero the guards' shader, which casts shadows.
local function dress(hero) hero:GetComponent("SkinnedMeshRenderer").Material.Shader = this.guard.SharedMaterial.Shader end

local function sendStrollers()
  while true do
    UIController.Layer():StartStroll(this.strollers.Transform, STROLLERS, dress)
    Wait.Seconds(STROLL_PAUSE)
  end
end

local function zoom()
  local notches = Input.ScrollDelta.y
  if notches == 0 or CameraCtrl.Instance:CheckGuiRaycastObjects() then return end
  this.city.cam.FieldOfView = this.dragger:SetCameraFov(this.city.cam.FieldOfView - notches)
end

local LISTENERS = { MainCityInit = onCityReady, CLICK_NEICHENGBUILD = onTap, ReturnCityPos = onGiftPosition }

-- The listeners are added here, since the city may start before or after Enter.
function this.Awake()
  for event, listener in pairs(LISTENERS) do LuaMessenger.AddListener(event, listener) end
end

-- The host has to load the padlock of a locked building.
function this.IsReady()
  for _, building in ipairs(BUILDINGS) do
    local site = building.locked and GameObject.Find("C_neicheng_" .. building.id)
    if site and not site.Transform:Find(PADLOCK) then return false end
  end
  return true
end

function this.Enter()
  strolling = StartTask(sendStrollers)
  UpdateBeat:Add(zoom)
  this.dragger:Open()
end

function this.Leave()
  for event, listener in pairs(LISTENERS) do LuaMessenger.RemoveListener(event, listener) end
  StopTask(strolling)
  UpdateBeat:Remove(zoom)
end

-- Returns the screen point of the middle of the building with that id.
function this.Screen(id)
  local building = GameObject.Find("C_neicheng_" .. id)
  if not building or not MainCityCtrl.instance then return end
  return Place.Project(this.city.cam, building.Transform:TransformPoint(building:GetComponent("BoxCollider").Center))
end

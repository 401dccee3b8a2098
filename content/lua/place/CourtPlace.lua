-- The town centre behind the main panel. Its buildings are the menu of all other places.
CourtPlace = Place.New { panel = "main/MainUI" }
local this = CourtPlace

local function goTo(place) return function() Place.Go(place) end end

local function chooseMap()
  Place.Choose {
    title = "书院",
    text = "案上摊着两幅舆图。主公要看哪一幅？",
    buttons = { { "天下征途", goTo "campaign" }, { "行军沙盘", goTo "march" } },
  }
end

-- In the order of the scene's red points. A building is open when the player has its level and the content one of its places, if it names any.
-- A tap goes to the first place, unless there is an action.
local BUILDINGS = {
  { id = "11", places = { "home" } },
  { id = "12", places = { "world" } },
  { id = "13", action = Battle.Challenge },
  { id = "14", places = { "fort" } },
  { id = "15", places = { "campaign", "march" }, action = chooseMap },
  { id = "16", places = { "trail" } },
  { id = "17", places = {}, level = 30 },
}
local GIFT, GIFT_ITEM = "20", 2
local STROLLERS, STROLL_PAUSE = { 101, 102 }, 4

local visited, giftTaken = {}, false
local strolling

local function isOpen(building)
  if Player.level < (building.level or 0) then return false end
  if not building.places then return true end
  for _, place in ipairs(building.places) do
    if Place.Exists(place) then return true end
  end
  return false
end

local function takeGift()
  if giftTaken then return end
  giftTaken = true
  this.city:StopAn()
  LuaMessenger.Broadcast("GetCityPos", { GIFT })
end

-- the answer to the question above
local function onGiftPosition(point)
  Bag.Add(GIFT_ITEM, 1, Vector3.New(point.x, point.y, 0))
  Tween.Scale(this.city.AwardAn.Transform, Vector3.New(0, 0, 0), 0.25):Delay(0.6):OnComplete(function() this.city:HideAward() end)
end

local function onTap(id)
  if id == GIFT then return takeGift() end
  for _, building in ipairs(BUILDINGS) do
    if building.id == id then
      if not isOpen(building) then return MessageBox.ShowLableTips(building.level and building.level .. " 级开放" or "即将开放") end
      visited[id] = true
      return (building.action or goTo(building.places[1]))()
    end
  end
end

local function onCityReady()
  for index, building in ipairs(BUILDINGS) do
    local open = isOpen(building)
    this.city:SetOpen(building.id, open)
    this.city:SetRedPoint(index, open and not visited[building.id])
  end
  this.city:SetFire(true)
  if not giftTaken then this.city:showAward() end
end

-- the guards' material drops shadows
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

-- the city may start before or after Enter
function this.Awake()
  for event, listener in pairs(LISTENERS) do LuaMessenger.AddListener(event, listener) end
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

-- The middle of the building with that id.
function this.Screen(id)
  local building = GameObject.Find("C_neicheng_" .. id)
  if not building or not MainCityCtrl.instance then return end
  return Place.Project(this.city.cam, building.Transform:TransformPoint(building:GetComponent("BoxCollider").Center))
end

-- The home town on its grid: the player selects, drags, swaps and builds. The map shows and reports; what comes of it is decided here.
-- A selected building is lifted off its cells, so that it may overlap its old place, and is put down when the selection ends.
require "place/Home"
require "place/Alarm"
require "place/Roofs"

HomePlace = Place.New { title = "雁回关", kind = 2 }
local this = HomePlace

local NEW = 666666 -- the gid of the building that is being placed
local HALL, TOWER = 101, 104 -- gids
local TREES = 1 -- the type of the object layer
local IN_HAND = 401 -- the sorting order of a dragged building, just over the swap preview
local BUILD_SECONDS = 12
local RICE = 4 -- the item that a farm yields
local MARKER_PLACED, DESELECTED, TREE_SELECTED, TREE_DESELECTED = 0, 1, 2, 3 -- kinds of click

local map
local newFits -- whether the building that is being placed may stand where it is

local function definition(kind) return ConfigAsset.Get("BuildingDefinitionConfig", kind) end
local function keyOf(thing) return thing.x * 1024 + thing.y end
local function centreOf(building) return map:GetBuildingCenterPos(building.x, building.y, definition(building.kind).length) end
local function orderOf(thing) return map.BuildingOrder + thing.y * map.orderYScale + thing.x * map.orderXScale end

local function addView(building, order)
  BuildBuildingUtil.AddBuilding(building.gid, building.kind, keyOf(building), centreOf(building), definition(building.kind).build_model, order, building)
end

local function putDown(building)
  map:addGidPosDic(building.x, building.y, building.gid, building.kind)
  BuildBuildingUtil.MoveBuilding(building.gid, building.kind, keyOf(building), centreOf(building), orderOf(building))
end

local function add(building)
  addView(building, orderOf(building))
  putDown(building)
  if building.ripe then map:SetTitleIcon(building.gid, "grain") end
end

local function showHud(hint, buttons)
  PlaceHud.SetHint(hint)
  PlaceHud.SetButtons(buttons)
end

local function showTownHud()
  local buttons = { { "开垦农田", this.StartFarm }, { "扩建城池", this.OpenNextRing, color = Home.level < Home.TOP_LEVEL and "jade" or "stone" } }
  buttons[3] = { "鸣警", this.RingAlarm, color = Alarm.IsOn() and "stone" or "jade" }
  showHud(Alarm.IsOn() and "黑石寨的枪兵来袭！" or "点选建筑，再拖动它", buttons)
end

-- Ends the selection by a tap on the corner of the map, where nothing ever stands.
local function deselect() map:CameraMove(0, 0, 0, false, 0) end

function this.OpenNextRing()
  if Home.level >= Home.TOP_LEVEL then return MessageBox.ShowLableTips("城池已无可再扩") end
  map:OpenSREffect(Home.level)
  Home.level = Home.level + 1
  map:UpdateLayerForLua(Home.level)
  map:StartCameraMoveAndCameraField(map:GetBuildingCenterPos(0, 0, map:GetMapWidth()), 0.3, 6.5, nil)
  showTownHud()
end

function this.RingAlarm()
  Alarm.Ring(map, Home.buildings[HALL], Home.buildings[TOWER], function()
    if map:GetSelectGid() == 0 then showTownHud() end
  end)
  showTownHud()
end

local function cancelFarm()
  map:CancleBuildingCreate()
  showTownHud()
end

local function buildFarm()
  if not newFits then return MessageBox.ShowLableTips("此处不能建造") end
  local farm = Home.Add(Home.FARM, map.lastClickGridX, map.lastClickGridY)
  BuildBuildingUtil.DelBuilding(NEW, true)
  add(farm)
  BuildBuildingUtil.SetBuildingCreate(farm.gid, true)
  map:SetTitlePro(farm.gid, "hammer", BUILD_SECONDS, 0, 0)
  map:SelectCreatingBuilding(farm.x, farm.y)
  deselect()
end

function this.StartFarm()
  deselect()
  local start = map:getNewBuildingPos(Home.FARM, 0, 0)
  local farm = { gid = NEW, kind = Home.FARM, x = start.x, y = start.y }
  map:CreateNewBuilding(Home.FARM)
  map:SetActive_SelectRoot(true)
  addView(farm, IN_HAND)
  map:MoveCameraIntoViewRect(centreOf(farm).x, centreOf(farm).y)
  showHud("把农田拖到绿色的空地上", { { "确定", buildFarm }, { "取消", cancelFarm, color = "stone" } })
end

local function harvest(farm)
  farm.ripe = nil
  map:SetTitleIcon(farm.gid, "none")
  local onScreen = this.Screen(tostring(farm.gid))
  Bag.Add(RICE, 1, GameObjectUtil.getUiCamera():ScreenToWorld(Vector3.New(onScreen.x, onScreen.y, 0)))
  deselect()
end

-- Each shot turns the tower by an eighth, counterclockwise from the top of the screen.
local function practise(tower)
  local angle, from = (tower.shots or 0) * math.pi / 4, centreOf(tower)
  tower.shots = (tower.shots or 0) + 1
  BuildBuildingUtil.PlayAttackAniLookAt(tower.gid, from.x - math.sin(angle), from.y + math.cos(angle))
end

local function selectBuilding(building)
  map:removeGidPosDic(building.x, building.y, building.gid, building.kind)
  map:SetActive_SelectRoot(true)
  map:ChangeSelectSprite(building.gid, orderOf(building))
  map.stopCameraDrag = false -- the last selection may have been dropped where it does not fit
  local buttons = {}
  if building.ripe then buttons[1] = { "收获", function() harvest(building) end } end
  if building.kind == Home.TOWER then buttons[1] = { "试射", function() practise(building) end } end
  showHud(definition(building.kind).name .. "：拖到空地搬迁，停在同样大的建筑上互换", buttons)
end

local function addTree(id, tree)
  local centre = map:GetBuildingCenterPos(tree.x, tree.y, 1)
  map:AddObj(id, TREES, keyOf(tree), centre.x, centre.y, tree.sprite, false)
  map:addTreePosDic(tree.x, tree.y, id, id, 1)
end

local function fell(id)
  local tree = Home.trees[id]
  Home.trees[id] = nil
  map:RemoveObj(id, TREES)
  map:removeTreePosDic(tree.x, tree.y, id, id)
  deselect()
end

local function selectTree(id)
  BuildBuildingUtil.SetSelectTree(id, Home.trees[id].sprite, orderOf(Home.trees[id]) + 1)
  showHud("树木占着一格地", { { "砍伐", function() fell(id) end } })
end

-- Removes the flashing copy of a tree, which would otherwise travel with the next building.
local function removeTreeCopy()
  local copy = map.selectTrans:Find("tree")
  if copy then GameObjectUtil.DisposeGameObject(copy.GameObject) end
end

local function onClick(_, _, gid, _, click)
  if click == MARKER_PLACED then
    removeTreeCopy()
    if gid ~= NEW then selectBuilding(Home.buildings[gid]) end
  elseif click == DESELECTED then
    putDown(Home.buildings[gid])
    showTownHud()
  elseif click == TREE_SELECTED then
    selectTree(gid)
  elseif click == TREE_DESELECTED then
    showTownHud()
  end
end

-- Locks the camera at a press on the selected building, or it would follow the pointer for the few pixels before the drag begins.
local function holdCameraAtPress(position)
  local x, y = map:ScreenPosToGridPos(position)
  map:GetBuildCameraCtrl():setCameraCanDrag(map:GetSelectGid() == 0 or not map:isDraggingSelect(x, y))
end

-- Lists what stands in the town, for Roofs. The selected building stands where the marker is; while a new one is being placed, the others
-- take no taps.
local function standing()
  local selected, things = map:GetSelectGid(), {}
  if selected == NEW then return { { picture = definition(Home.FARM).build_model, foot = map.selectTrans.Position } } end
  for gid, building in pairs(Home.buildings) do
    table.insert(things, {
      picture = definition(building.kind).build_model,
      foot = gid == selected and map.selectTrans.Position or centreOf(building),
      onBubble = building.ripe and function() harvest(building) end,
    })
  end
  for _, tree in pairs(Home.trees) do table.insert(things, { picture = tree.sprite, foot = map:GetBuildingCenterPos(tree.x, tree.y, 1) }) end
  return things
end

-- Lifts the dragged building, so that the cells under it show.
local function onDragBegin(gid)
  local view = BuildBuildingUtil.GetBuilding(gid)
  if gid == NEW or not view then return end
  map:ChangeSelectSprite(gid, IN_HAND)
  view.Transform.LocalPosition = Vector3.New(0, 0.55, 0)
end

local function moveSelected(building, x, y)
  building.x, building.y = x, y
  map:changeSelectVector(building.gid, x, y)
end

local function onDragEnd(x, y, gid)
  if gid == NEW then
    map.stopCameraDrag = false
    return
  end
  moveSelected(Home.buildings[gid], x, y)
  map:ChangeSelectSprite(gid, orderOf(Home.buildings[gid]))
end

-- The dragged building takes the other one's base cell; if it also fits where it is dropped, the map reports that next.
local function onSwap(gid, _, x, y)
  local other = Home.buildings[gid]
  local freedX, freedY = other.x, other.y
  other.x, other.y = x, y
  putDown(other)
  moveSelected(Home.buildings[map:GetSelectGid()], freedX, freedY)
end

function this.Enter()
  map = this.map
  map:SetClickCallback(onClick)
  map:SetDragBeginCallback(onDragBegin)
  map:SetDragEndCallback(onDragEnd)
  map:SetPushTempCallback(onSwap)
  map:SetCanBuildCallback(function(fits) newFits = fits == 1 end)
  map:Init("yanhui", Home.level)
  map.openSR[Home.level].GameObject:SetActive(true)
  map.loadmap:enterMap()
  map:AddObjLayer(TREES, "trees,101,1,0,0,nil")
  for id, tree in pairs(Home.trees) do addTree(id, tree) end
  for _, building in pairs(Home.buildings) do add(building) end
  -- when the camera's move ends the ground has been drawn, and what lies beyond the next ring can be hidden
  map:StartEnterInCameraMove(true, function()
    if map then map:UpdateLayerForLua(0) end -- the move may end just after the player has left
  end)
  Roofs.Start(map, standing, holdCameraAtPress)
  showTownHud()
end

function this.IsReady()
  for gid in pairs(Home.buildings) do
    if not BuildBuildingUtil.GetBuilding(gid) then return false end
  end
  return true
end

function this.Leave()
  Alarm.Stop()
  map.loadmap:outmap()
  BuildBuildingUtil.Clear()
  map = nil
end

-- Returns a screen point: "6,6" is a cell, "101" the foot of that building, "marker" the foot of the building in the hand.
function this.Screen(what)
  if what == "marker" then return Place.Project(map.sCamera, map.selectTrans.Position + Vector3.New(0, -0.1, 0)) end
  local x, y = Place.Cell(what)
  local point = x and map:GetBuildingCenterPos(x, y, 1) or centreOf(Home.buildings[tonumber(what)])
  return Place.Project(map.sCamera, Vector3.New(point.x, point.y, 0))
end

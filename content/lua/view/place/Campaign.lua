-- Over the campaign map: the small map, which shows and moves the view, and a button for each city.
Campaign = Panel()
local this = Campaign
local cityCount

function this.ShowView(centre, width, height)
  this.view.AnchoredPosition = centre
  this.view.SizeDelta = Vector2.New(width, height)
end

function this.Dot(city) return this.small.Transform:Find("Dot" .. city.id) end

local function moveView()
  local camera = GameObject.Find("CameraUI"):GetComponent(Camera)
  local pointer = Input.MousePosition
  local point = this.small.Transform:InverseTransformPoint(camera:ScreenToWorld(Vector3.New(pointer.x, pointer.y, 0)))
  LuaMessenger.Broadcast("SMALL_MAP_TO_MOVE_MAP", { Vector2.New(point.x, point.y) })
end

local function fillEntry(entry, cities, index)
  local city = cities[index + 1]
  entry.Name = "City" .. city.id
  entry:GetComponentInChildren(Text).text = city.name
  entry:GetComponent(Button).OnClick:AddListener(function() CampaignPlace.Look(city) end)
end

function this.Awake(lb) lb:AddClick(this.small, moveView) end

function this.Show(cities)
  this.cities:InitData(this.cities.Transform, cities, fillEntry)
  this.cities:LoadItem(#cities, 0)
  cityCount = #cities
end

function this.IsReady() return this.cities.Transform.ChildCount == cityCount end

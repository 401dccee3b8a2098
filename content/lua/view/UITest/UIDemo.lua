-- The workbench: a map to drag and zoom, a bar, small motions, and a window of each other kind.
UIDemo = Panel()
local this = UIDemo

-- the same values as the template gives the map's touch area
local SMALLEST, LARGEST, FLAG_MARGIN = 0.7, 1.2, 0.05
local WINDOWS = { "heroes/HeroPanel", "setting/SettingPanel", "bag/BagPanel", "liaotianNew/ChatMain" }
local RAGE_SKILLS = { { hero = "101", skill = "1002", partner = 0 }, { hero = "102", skill = "1003", partner = 101 } }
local BANNER_SECONDS = 2
local experience, rageTurn, bannerTask

function this.Awake(lb)
  lb:AddClick(this.close, function() lb:OnClose() end)
  lb:AddClick(this.game, function() UI.Show("UITest/TapGame") end)
  lb:AddClick(this.train, this.OnTrain)
  lb:AddClick(this.rage, this.OnRage)
  rageTurn = 0
  for kind, name in ipairs(WINDOWS) do
    lb:AddClick(Bound(this, "kind" .. kind), function() UI.Show(name) end)
  end
  for region, name in pairs { west = "西河郡", middle = "雁回关", east = "黑石寨" } do
    this[region]:AddClickByLua(this.OnRegion, { name })
  end
  this.zoom.OnValueChanged:AddListener(this.OnZoomBar)
  LuaMessenger.AddListener("SmallMap_ScaleChanged", this.SetScale)
  experience = 1.3
  this.bar.Value = experience % 1
  this.ShowLevel()
  this.SetScale(0.8)
end

function this.SetScale(scale)
  this.map.Transform.LocalScale = Vector3.New(scale, scale, 1)
  this.zoom:SetSilently((scale - SMALLEST) / (LARGEST - SMALLEST))
  local movesFlag = scale <= SMALLEST + FLAG_MARGIN
  this.flag:SetActive(movesFlag)
  this.hint.text = movesFlag and "拖动可移动军旗" or "拖动地图，滚轮缩放，点击郡县"
end

function this.OnZoomBar(share)
  this.map.Transform.LocalPosition = Vector3.New(0, 0, 0)
  this.SetScale(SMALLEST + share * (LARGEST - SMALLEST))
end

function this.OnRegion(name)
  this.chosen = name
  MessageBox.ShowLableTips(name)
end

function this.OnTrain()
  local before = experience % 1
  experience = experience + 0.45
  this.filler:UpdateStatus(before, experience % 1, 0.4)
  this.ShowLevel()
end

-- Shows the banner of each rage skill in turn.
function this.OnRage()
  rageTurn = rageTurn % #RAGE_SKILLS + 1
  local rage, effects = RAGE_SKILLS[rageTurn], UIEffectLayer.instance
  local zero, one, unturned = Vector3.New(0, 0, 0), Vector3.New(1, 1, 1), Quaternion.New(0, 0, 0, 1)
  effects:CreateSkillShan(rage.hero, rage.skill, Chat.Plain(Player.name), 0, this.banner, zero, one, unturned, nil, rage.partner)
  if bannerTask then StopTask(bannerTask) end
  bannerTask = StartTask(function()
    Wait.Seconds(BANNER_SECONDS)
    effects:SkillShanClose(rage.hero)
  end)
end

function this.ShowLevel() this.level.text = "工匠 " .. math.floor(experience) .. " 级" end

function this.OnClose()
  this.chosen = nil
  LuaMessenger.RemoveListener("SmallMap_ScaleChanged", this.SetScale)
end

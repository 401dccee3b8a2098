-- The panel over the town: who I am, what I own, where I can go.
MainUI = Panel()
local this = MainUI

local DIALOGS = { heroes = "heroes/HeroPanel", bag = "bag/BagPanel", chat = "liaotianNew/ChatMain", setting = "setting/SettingPanel" }

-- rows of ObjectConfig that the fan menu hands out
local TAX, HARVEST, TREASURE = 2, 4, 12

local function chooseMap()
  Place.Choose {
    title = "地图",
    text = "主公要看哪一幅舆图？",
    buttons = {
      { "天下大势", Place.WayTo "world" },
      { "天下征途", Place.WayTo "campaign" },
      { "行军沙盘", Place.WayTo "march" },
      { "雁回山道", Place.WayTo "trail" },
    },
  }
end

local function showFan(on)
  this.menu:SetActive(on)
  this.fan:ClearLastStatus()
end

local function wireFan(lb)
  lb:AddClick(this.fanSwitch, function() showFan(not this.menu.ActiveSelf) end)
  lb:AddClick(this.beside, function() showFan(false) end)
  local actions = {
    notice = function() UI.Show("commondialog/ActivityDescView") end,
    annals = function() this.drawer:OnShowPerfab("main/Annals", 0) end,
    tax = function(button) Bag.Redeem(TAX, button) end,
    harvest = function(button) Bag.Redeem(HARVEST, button) end,
    treasure = function(button) Bag.Add(TREASURE, 1, button) end,
    recruit = function() UI.Show(DIALOGS.heroes) end,
    store = function() UI.Show(DIALOGS.bag) end,
  }
  for name, action in pairs(actions) do
    lb:AddClick(Bound(this, name), function(button)
      action(button)
      showFan(false)
    end)
  end
end

function this.Awake(lb)
  for button, dialog in pairs(DIALOGS) do
    lb:AddClick(Bound(this, button), function() UI.Show(dialog) end)
  end
  lb:AddClick(this.map, chooseMap)
  lb:AddClick(this.leave, this.OnLeave)
  wireFan(lb)
end

function this.Start()
  this.drawer.content.Transform.LocalPosition = Vector3.New(UGUIUtil.getScreenWidth(), 0, 0)
end

-- The host calls this when a full-screen dialog covers this panel, and when that dialog goes.
function this.SetActive(on) this.screen:SetActive(on) end

-- A currency's counter runs up to what the player has, as the reward that flies to it arrives. The counter's text may lag behind: another
-- reward may just be on its way.
function this.CountUp(name, reward)
  local amount = Player.money(Bag.CURRENCIES[name].kind)
  TweenUtil.PlayTextAnim(this[name], amount - reward, amount, 0.5):Delay(0.9)
end

function this.Show()
  LuaUtil.SetImage(this.face, "portraits", ConfigAsset.Get("HeroConfig", Player.face).icon)
  this.roleName.text = Player.name
  this.level.text = Player.level .. " 级"
  this.coins.text = Player.money(Player.COIN)
  this.food.text = Player.money(Player.FOOD)
  this.jade.text = Player.money(Player.JADE)
end

function this.OnLeave()
  MessageBox.ShowOKCancel("要离开雁回关吗？", Net.Back)
end

-- The side drawer of the main panel: what has happened at the pass, the latest first. The rows are made when they are first seen.
Annals = Panel()
local this = Annals

local ENTRIES = {
  { date = "九月初九", icon = "flag", words = "林泽就任守将，雁回关重开。" },
  { date = "九月初二", icon = "rice", words = "屯田大熟，新米入仓。" },
  { date = "八月廿六", icon = "sword", words = "苏晚携弓来投。" },
  { date = "八月十五", icon = "wine", words = "中秋犒军，开陈酒十坛。" },
  { date = "八月初三", icon = "shield", words = "黑石寨三犯关门，不克而退。" },
  { date = "七月廿一", icon = "disc", words = "追回失窃的青玉璧。" },
  { date = "七月初七", icon = "purse", words = "西域商队过关，留下谢礼。" },
  { date = "六月十八", icon = "book", words = "修缮望楼，得兵法半部。" },
  { date = "五月廿九", icon = "shield", words = "黑石寨再犯，烧毁山村。" },
  { date = "五月初五", icon = "buns", words = "开仓放粮，安置流民。" },
  { date = "四月十二", icon = "coins", words = "关市初开，税钱三百贯。" },
  { date = "三月初一", icon = "casket", words = "顾岩占据黑石山，自号寨主。" },
}

function this.Awake(lb)
  lb:AddClick(this.close, function() MainUI.drawer:OnClosePerfab() end)
  this.list.createItemCb = function(index, row) row.tb:Show(ENTRIES[index + 1]) end
end

function this.OnTweenOn() this.list:InitItems(#ENTRIES) end

function this.OnTweenOff() end

-- The notice board: posters that go round, and the notice of the one that is shown. While it is open, the host holds back dialogs of kind
-- 3.
ActivityDescView = Panel()
local this = ActivityDescView

local NOTICES = {
  {
    "告全关军民书",
    "雁回关今日重开，商旅可以通行。各位主公入关之后，请先点验武将与库房。",
    "一、每日可在政务中征税、收粮。",
    "二、库房所存之物，随时可以取用。",
    "三、关外山道尚不太平，出行须结伴。",
    "四、入夜之后关门落锁，无令不得出入。",
    "五、凡有军情，速报望楼。",
  },
  { "新武将", "猎户之女苏晚携弓来投，现已编入名册。", "她身手敏捷，绝技「箭雨」可以覆盖整个敌阵，只是不耐近战，宜置于枪兵之后。" },
  { "秋收", "今年雨水充足，屯田大熟。", "在政务中选择「收粮」，新米即刻入仓。" },
  { "军情", "斥候来报，黑石寨主顾岩正在打造投石车，不日或将犯关。", "请各位主公加紧操练，修缮箭楼。" },
  { "寻宝", "有樵夫在山道旁的废墟里见到了宝箱。", "在政务中选择「寻宝」，所得之物会放入背包。" },
}

local function showNotice(index)
  local notice = NOTICES[index + 1]
  this.words.text = ("<size=24><color=#8E2C28FF>%s</color></size>\n%s"):format(notice[1], table.concat(notice, "\n", 2))
  this.scroll.VerticalNormalizedPosition = 1
  for i, dot in ipairs(this.dots) do LuaUtil.SetImgAlpha(dot, i == index + 1 and 1 or 0.35) end
end

-- The events, by the name of their picture.
local EVENTS = {
  lanterns = { title = "上元灯会", text = "正月十五，关内张灯三夜，不设宵禁。" },
  archery = { title = "校场比箭", text = "每月初一在校场比箭，由苏晚主考。" },
}
local UNKNOWN_EVENT = { title = "", text = "详情尚未公布。" }

local eventOf = {} -- by the number of the card

local function tellOf(event) MessageBox.ShowContext("", ("<color=#b8402f>%s</color>\n%s"):format(event.title, event.text)) end

-- The pictures that the server announces for this zone hang beside the board. They may come while another dialog covers it.
local function showEvents(pictures)
  for i = 1, math.min(#pictures, #this.events) do
    local card, picture = this.events[i], pictures[i - 1]
    card:SetActive(true)
    card:GetComponentInChildren(RawImage, true).Texture = picture.descImages
    eventOf[i] = EVENTS[picture.name] or UNKNOWN_EVENT
    card:GetComponentInChildren(Text, true).text = eventOf[i].title
  end
end

function this.Awake(lb)
  lb:AddClick(this.close, function() lb:OnClose() end)
  for i, dot in ipairs(this.dots) do
    lb:AddClick(dot.GameObject, function() this.posters:MoveToIndex(i - 1) end)
  end
  for i, card in ipairs(this.events) do
    lb:AddClick(card, function() tellOf(eventOf[i]) end)
  end
  this.posters.mOnIndexChange = showNotice
end

function this.Show()
  showNotice(this.posters.CurrentIndex)
  NoticeManager.Set("notice", false)
  LuaMessenger.AddListener("display.texture", showEvents)
  LuaMessenger.Broadcast("texture.loader.lua", { { zone = ChannelConstant.zone } })
end

function this.OnClose() LuaMessenger.RemoveListener("display.texture", showEvents) end

-- The bag: a thousand stacks in a recycling grid, and the chosen one beside it. Stacks count from 1, the list's slots from 0.
BagPanel = Panel()
local this = BagPanel
local chosen, shown

local function showRow(slot, row)
  shown[slot] = row
  row.tb:Show(slot + 1, slot + 1 == chosen)
end

function this.Awake(lb)
  lb:AddClick(this.close, function() lb:OnClose() end)
  lb:AddClick(this.use, this.OnUse)
  this.list.createItemCb = showRow
  this.list.onItemHide = function(slot) shown[slot] = nil end
end

function this.Show()
  shown = {}
  this.list:InitItems(#Bag.Stacks())
  this.scroll:InitPos() -- also gives the view its inertia
  this.Choose(1)
  NoticeManager.Set("bag", false)
end

function this.Choose(index)
  local stacks = Bag.Stacks()
  chosen = math.min(index, #stacks)
  for slot, row in pairs(shown) do showRow(slot, row) end
  this.total.text = "共 " .. #stacks .. " 件"
  this.details:SetActive(chosen > 0)
  if chosen == 0 then return end
  local item = Bag.Item(stacks[chosen].id)
  LuaUtil.SetImage(this.frame, "tongyong", Bag.Frame(item))
  LuaUtil.SetImage(this.icon, "icon", item.icon)
  this.itemName.text = item.name
  this.owned.text = "拥有 " .. stacks[chosen].count
  this.about.text = item.desc
end

-- With its last piece a stack is gone, and then none is chosen: a quick next tap must not use up what has moved into its place.
function this.OnUse()
  local before = #Bag.Stacks()
  Bag.Use(chosen, this.frame)
  this.list:Refresh(#Bag.Stacks())
  this.Choose(#Bag.Stacks() < before and 0 or chosen)
end

-- Returns how many rows exist at the moment.
function this.rows() return this.list.Transform.ChildCount end

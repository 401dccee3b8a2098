-- One stack of the bag. Rows are reused: whatever a row shows is set in Show.
BagRow = Panel()
BagRow.__index = BagRow

function BagRow.New() return setmetatable({}, BagRow) end

function BagRow:Awake(lb)
  lb:AddClick(self.gameObject, function() BagPanel.Choose(self.index) end)
end

function BagRow:Show(index, chosen)
  local stack = Bag.Stacks()[index]
  local item = Bag.Item(stack.id)
  self.index = index
  LuaUtil.SetImage(self.frame, "tongyong", Bag.Frame(item))
  LuaUtil.SetImage(self.icon, "icon", item.icon)
  self.count.text = stack.count
  self.itemName.text = item.name
  self.worth.text = ("<quad img=resicon.%s size=24 /> %d"):format(Bag.CURRENCIES[item.moneyType].icon, item.value)
  self.chosen:SetActive(chosen)
end

-- The player's items, and the show that goes with gaining something. Using an item turns it into one of the three currencies.
Bag = {}

local KINDS, STACKS = 12, 1000

-- The currencies by an item's moneyType, which is also the name of the counter on the main panel.
Bag.CURRENCIES = {
  coins = { kind = Player.COIN, name = "铜钱", icon = "1000002" },
  food = { kind = Player.FOOD, name = "粮草", icon = "1000006" },
  jade = { kind = Player.JADE, name = "玉石", icon = "1000005" },
}

local stacks

function Bag.Item(id) return ConfigAsset.Get("ObjectConfig", id) end

function Bag.Frame(item) return "quality" .. item.quality end

-- Returns the stacks, { id, count } each; the sample world starts with a full store.
function Bag.Stacks()
  if not stacks then
    stacks = {}
    for i = 1, STACKS do stacks[i] = { id = (i - 1) * 5 % KINDS + 1, count = i * 7 % 9 + 1 } end
  end
  return stacks
end

-- An icon flies from an element or a point of the interface to an element, and a banner names the gain.
local function celebrate(item, amount, text, from, to)
  local start = (Place.name == "court" and MainUI or PlaceHud).rewards.Transform:InverseTransformPoint(type(from) == "table" and from or from.Transform.Position)
  MessageBox3.ShowItemMove(Bag.Frame(item), item.icon, to.Transform.Position, amount, start.x, start.y, 0.1)
  MessageBox4.ShowItemPop(text .. " +" .. amount, 110, 1, item.icon, Bag.Frame(item))
  LuaMessenger.Broadcast("audio.play.sound", { "huode.wav", 0 })
end

-- Pays out what an item is worth. from: the element where that happens.
function Bag.Redeem(id, from)
  local item = Bag.Item(id)
  local currency = Bag.CURRENCIES[item.moneyType]
  Player.moneys[currency.kind] = Player.money(currency.kind) + item.value
  celebrate(item, item.value, currency.name, from, MainUI[item.moneyType])
  MainUI.CountUp(item.moneyType, item.value)
end

function Bag.Use(index, from)
  local stack = Bag.Stacks()[index]
  stack.count = stack.count - 1
  if stack.count == 0 then table.remove(stacks, index) end
  Bag.Redeem(stack.id, from)
end

-- Puts a stack into the bag without any animation.
function Bag.Put(id, count)
  table.insert(Bag.Stacks(), 1, { id = id, count = count })
  NoticeManager.Set("bag", true)
end

-- Puts a stack into the bag with an animation. Away from the court, the item flies to the back button.
function Bag.Add(id, count, from)
  Bag.Put(id, count)
  local item = Bag.Item(id)
  celebrate(item, count, item.name, from, Place.name == "court" and MainUI.bag or PlaceHud.back)
end

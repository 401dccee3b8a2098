-- The result of a won battle: its stars, what is left of the army, and the loot.
BattleWinView = Panel()
local this = BattleWinView

local OWN, STARS, HEROES, LOOT_SLOTS = 1, 3, 2, 2
local OUT_BACK = 27
local NONE, FULL = Vector3.New(0, 0, 0), Vector3.New(1, 1, 1)

local function popIn(element, delay)
  element.Transform.LocalScale = NONE
  Tween.Scale(element.Transform, FULL, 0.3):Ease(OUT_BACK):Delay(delay)
end

local function showArmy()
  local shown, soldiers, survivors = 0, 0, 0
  for _, unit in ipairs(Battle.AllUnits()) do
    if unit.unitSide == OWN and unit.isSoldier then
      soldiers, survivors = soldiers + unit.hpMax, survivors + unit.hp
    elseif unit.unitSide == OWN and shown < HEROES then
      shown = shown + 1
      LuaUtil.SetImage(this["face" .. shown], "portraits", unit.row.model)
      this["name" .. shown].text = unit.row.name
      this["life" .. shown].FillAmount = unit.hp / unit.hpMax
    end
  end
  for index = 1, HEROES do this["hero" .. index]:SetActive(index <= shown) end
  this.army.text = string.format("剩余兵力 %d / %d", survivors, soldiers)
end

local function showLoot(index, loot)
  this["loot" .. index]:SetActive(loot ~= nil)
  if not loot then return end
  local item = Bag.Item(loot.item)
  LuaUtil.SetImage(this["frame" .. index], "tongyong", Bag.Frame(item))
  LuaUtil.SetImage(this["icon" .. index], "icon", item.icon)
  this["count" .. index].text = item.name .. " ×" .. loot.pieces
  popIn(this["loot" .. index], 0.9 + 0.15 * index)
end

-- result: { stars, loot }, the loot as battle/Victory lists it
function this.Show(result)
  popIn(this.card, 0)
  for index = 1, STARS do
    this["star" .. index]:SetActive(index <= result.stars)
    popIn(this["star" .. index], 0.1 + 0.22 * index)
  end
  showArmy()
  for index = 1, LOOT_SLOTS do showLoot(index, result.loot[index]) end
end

function this.Awake(lb) lb:AddClick(this.ok, Battle.Quit) end

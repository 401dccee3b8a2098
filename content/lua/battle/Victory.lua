-- The end of a won battle: the heroes cheer, the last enemy drops its loot, the loot flies to the bag, and the result panel opens.
local OWN, ENEMY = 1, 2
local STAGE_ENDS, CHEER = 1, 6
local SPINS, PULSES = 1, 2
local BATTLE_PANEL, RESULT_PANEL = "fuben/BattleCopyFightMain", "fuben/BattleWinView"
local PICK_UP_SECONDS, RESULT_DELAY = 5, 0.6

-- item: a row of ObjectConfig; each piece is one such item
local LOOT = {
  { item = 12, pieces = 1, model = "chest", landing = PULSES, hint = true },
  { item = 3, pieces = 4, model = "ingot", landing = SPINS },
}

-- The pieces that have arrived in the bag.
Battle.loot = 0

local lastFallen, ending, isOver

local function cheer()
  for _, unit in ipairs(Battle.AllUnits()) do
    if unit.unitSide == OWN and unit.hp > 0 and not unit.isSoldier then FightUtil.GetRole(unit.unitID):PlayAnimation(CHEER) end
  end
end

-- Returns the number of pieces.
local function dropLoot()
  local bag = GameObject.Find("BloodRoot").Transform:InverseTransformPoint(BattleCopyFightMain.bag.Transform.Position)
  local dropped = 0
  for _, loot in ipairs(LOOT) do
    for _ = 1, loot.pieces do
      dropped = dropped + 1
      FightUtil.DropOutItem(lastFallen, loot.model, "icon", Bag.Item(loot.item).icon, bag, loot.landing, 1, dropped * 0.12, loot.hint == true)
    end
  end
  return dropped
end

local function celebrate(result)
  FightUtil.OnBattleStageChange(Battle.stage, STAGE_ENDS)
  cheer()
  local pieces = lastFallen and dropLoot() or 0
  local deadline = Time.time + PICK_UP_SECONDS
  Wait.For(function() return Battle.loot > 0 or Time.time > deadline end)
  FightUtil.CollectAllDropItem() -- the rest follows the first piece that the player picks up
  Wait.For(function() return Battle.loot >= pieces end)
  Wait.Seconds(RESULT_DELAY)
  ending = nil
  Battle.SetPaused(false)
  Battle.SetSpeed(1)
  Battle.Sound("victory")
  UI.Hide(BATTLE_PANEL)
  UI.Show(RESULT_PANEL, { stars = result.starLev, loot = LOOT })
end

BattlePlayer.On("stBattleKillOneUserCmd", function(kill) lastFallen = kill.targetID end)

-- The loot is the player's from here on, also if they leave before it is picked up. A result that comes again changes nothing.
BattlePlayer.On("stBattleResultUserCmd", function(result)
  if isOver then return end
  isOver = true
  if result.lostSide ~= ENEMY then
    Battle.Quit()
    return MessageBox.ShowLableTips("此战失利")
  end
  for _, loot in ipairs(LOOT) do Bag.Put(loot.item, loot.pieces) end
  ending = StartTask(function() celebrate(result) end)
end)

LuaMessenger.AddListener("DROP_ITEM_FLY_OVER", function(count)
  if not ending then return end
  Battle.loot = Battle.loot + count
  Battle.Sound("huode")
end)

BattlePlayer.OnEnd(function()
  if ending then StopTask(ending) end
  Battle.loot, lastFallen, ending, isOver = 0, nil, nil, false
  UI.Hide(RESULT_PANEL)
end)

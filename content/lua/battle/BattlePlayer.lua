-- Plays the server's battle messages at their times; nothing is computed. The server sends all up to its next mark at once, so they wait
-- in a queue here. What a message shows is said by the scripts in PARTS, with BattlePlayer.On.
BattlePlayer = {
  preload = {}, -- paths of models and effects to load with the map; each part adds its own
}

local PARTS = {
  "battle/Battle", "battle/Units", "battle/Skills", "battle/UnitEvents", "battle/Formations", "battle/Victory", "battle/FirstBattle",
  "battle/BattleDebug",
}

local handlers, beginners, enders = {}, {}, {}
local queue -- a list of { class, message }; nil outside a battle
local now -- milliseconds since the battle's start
local holds -- the reasons why the clock is stopped, as keys

-- handler(message) runs when a message of that class is due. A class may have several, which run in the order of PARTS.
function BattlePlayer.On(class, handler)
  if not handlers[class] then
    handlers[class] = {}
    CmdHandler.On(class, function(message)
      if queue then table.insert(queue, { class = class, message = message }) end
    end)
  end
  table.insert(handlers[class], handler)
end

-- A part sets up its state before the host starts the scene, and drops it before the host quits.
function BattlePlayer.OnBegin(handler) table.insert(beginners, handler) end
function BattlePlayer.OnEnd(handler) table.insert(enders, handler) end

-- No message is played, and no time passes, until every reason has been released.
function BattlePlayer.Hold(reason)
  if holds then holds[reason] = true end
end

function BattlePlayer.Release(reason)
  if holds then holds[reason] = nil end
end

-- The class of the message that comes next; nil when all that the server has sent is played.
function BattlePlayer.Next() return queue and queue[1] and queue[1].class end

-- Whether a message of that class has come and waits for its time.
function BattlePlayer.IsQueued(class)
  for _, entry in ipairs(queue or {}) do
    if entry.class == class then return true end
  end
  return false
end

-- With an empty queue the clock stops: messages that the server sends after a mark keep their intervals, however long it waited.
local function play(dt)
  if not queue[1] or next(holds) then return end
  now = now + dt * 1000
  while queue and queue[1] and queue[1].message.dwTimestamp <= now and not next(holds) do
    local due = table.remove(queue, 1)
    for _, handler in ipairs(handlers[due.class]) do handler(due.message) end
  end
end

function BattlePlayer.Begin()
  queue, now, holds = {}, 0, {}
  UpdateBeat:Add(play)
  for _, handler in ipairs(beginners) do handler() end
end

function BattlePlayer.End()
  queue, holds = nil, nil
  UpdateBeat:Remove(play)
  for _, handler in ipairs(enders) do handler() end
end

function BattlePlayer.Init()
  for _, part in ipairs(PARTS) do require(part) end
end

-- Notes what the player clicks, and has the host write it to log/test_<n>.xml. The host asks for that when the program ends.
RecordPlayerAction = {}

local MOST_UNWRITTEN = 500

local unwritten = {}
local clicks, files = 0, 0
local lastPath

-- The host reports a click at its press and again at its release: repeats are one record.
local function onClick(object)
  local path = GameObjectUtil.GetObjALLPath(object.Transform)
  if path == lastPath then return end
  lastPath, clicks = path, clicks + 1
  table.insert(unwritten, { index = clicks, clickPath = path, playerLv = Player.level, time = os.date("%Y-%m-%d %H:%M:%S") })
  if #unwritten > MOST_UNWRITTEN then table.remove(unwritten, 1) end
end

-- Returns the number of the file.
function RecordPlayerAction.WriteData()
  files = files + 1
  LuaMessenger.Broadcast("RecordPlayerActionWriteData", { unwritten, tostring(files) })
  unwritten = {}
  return files
end

LuaMessenger.AddListener("OnRecordPlayerClick", onClick)

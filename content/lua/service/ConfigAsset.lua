-- The game tables for scripts: a row by its id, as a table of its columns.
local sqlite = require "lsqlite3"

ConfigAsset = {}
local db, rows = nil, {}

function ConfigAsset.Open(path)
  ConfigAsset.Destory()
  db = sqlite.open(path, sqlite.OPEN_READONLY)
end

function ConfigAsset.Destory()
  if db then db:close() end
  db, rows = nil, {}
end

function ConfigAsset.Get(name, id)
  local cache = rows[name]
  if not cache then
    cache = {}
    rows[name] = cache
  end
  if cache[id] == nil then
    cache[id] = false
    local query = db:prepare("select * from " .. name .. " where id = ?")
    query:bind(1, id)
    for row in query:nrows() do cache[id] = row end
    query:finalize()
  end
  return cache[id] or nil
end

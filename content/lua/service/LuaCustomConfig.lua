-- Settings that scripts keep for themselves; none yet.
LuaCustomConfig = { Init = function() end }

-- Reports of what the player does; none yet. The second version says so.
PlayerBIControler = { Init = function() end, version = 2 }

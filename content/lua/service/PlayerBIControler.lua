-- Reports of what the player does; none yet.
PlayerBIControler = { Init = function() end }

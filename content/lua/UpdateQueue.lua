-- Work that waits for its frame; none yet.
UpdateQueue = {}

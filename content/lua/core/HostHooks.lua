-- Functions that the host calls by name and that this world has no use for yet, and the switches of the host that scripts see.
local function nothing() end

CustomLuaProfiler = { CreateLog = nothing } -- without TimeStart nothing is timed
GameController = { Destory = nothing }
GuideListenerPanel = { CloseGuide = nothing }
ChatUtil = { AddVoiceItem = nothing }
BattleFightUserCmdProcessor = { SetVideo = nothing }
F2ReplayData = { SetDecomData = nothing } -- place/FortPlace replaces the function
CombatSceneHandle = { reliveBattle = nothing } -- battle/Battle adds the functions of the pause and of the statistics
LoadingPanel = { onHideLoading = nothing } -- the panel's own module replaces it when it is opened

-- a link in a notice was tapped
LuaMessenger.AddListener("gonggaoURL", function(address) LuaUtil.OpenWebPage(address) end)

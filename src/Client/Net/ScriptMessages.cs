// The message classes that scripts can create; any further names are members hidden from scripts. All other messages travel as raw bodies.
[assembly: LuaImport(typeof(stBattleStageChangeUserCmd), "stBattleStageChangeUserCmd")]
[assembly: LuaImport(typeof(stSkillActionUserCmd), "stSkillActionUserCmd", "supUnitId", "isFolowSkil", "skillEffect")]
[assembly: LuaImport(typeof(stSkillResultUserCmd), "stSkillResultUserCmd")]
[assembly: LuaImport(typeof(stBattleKillOneUserCmd), "stBattleKillOneUserCmd")]
[assembly: LuaImport(typeof(stUnitBeAttackUserCmd), "stUnitBeAttackUserCmd")]
[assembly: LuaImport(typeof(stUnitMoveUserCmd), "stUnitMoveUserCmd")]
[assembly: LuaImport(typeof(stUnitStateChangeUserCmd), "stUnitStateChangeUserCmd")]
[assembly: LuaImport(typeof(stUnitBuffChangeUserCmd), "stUnitBuffChangeUserCmd", "forceRm", "buffInex")]
[assembly: LuaImport(typeof(stUnitHPMPChangeUserCmd), "stUnitHPMPChangeUserCmd", "reason")]
[assembly: LuaImport(typeof(t_Hero), "t_Hero")]
[assembly: LuaImport(typeof(t_Pos), "t_Pos")]
[assembly: LuaImport(typeof(t_GridPos), "t_GridPos")]
[assembly: LuaImport(typeof(t_DuplicateDamage), "t_DuplicateDamage")]
[assembly: LuaImport(typeof(t_SoldierUnit), "t_SoldierUnit")]
[assembly: LuaImport(typeof(IdVal), "IdVal")]
[assembly: LuaImport(typeof(BaseCmd), "BaseCmd")]
[assembly: LuaImport(typeof(stChannelChatUserCmd), "stChannelChatUserCmd")] // "parse_chat" brings one
// The map loaders return a Map; scripts work with the records that are made of it.
[assembly: LuaImport(typeof(ztmap.Map), "ztmap.Map", ".ctor", "layers")]
// The exploration map hands its layers and tiles out as they are.
[assembly: LuaImport(typeof(ztmap.Layer), "ztmap.Layer")]
[assembly: LuaImport(typeof(ztmap.Tileset), "ztmap.Tileset")]
[assembly: LuaImport(typeof(ztmap.Tiles), "ztmap.Tiles")]

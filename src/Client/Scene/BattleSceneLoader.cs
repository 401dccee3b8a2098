public partial class BattleSceneLoader : Component;

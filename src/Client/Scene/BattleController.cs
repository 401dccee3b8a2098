public class BattleController;

namespace kq.battlescene;

public class FirstBattlePVEScene : PVEScene;

/// <summary>The button of the debug panel that starts the first battle of a new player.</summary>
public class FirstBattleButton : Component
{
    /// <summary>The battle controller, which the application root sets.</summary>
    public BattleController? battles;

    /// <summary>Starts the first battle, unless another battle is running.</summary>
    [Callable]
    public void OnClick()
    {
        if (kq.BattleScene.FightUtil.curScene == null)
            battles?.OnEnterFirstBattleScene();
    }
}

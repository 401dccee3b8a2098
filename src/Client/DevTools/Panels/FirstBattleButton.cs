/// <summary>On the debug panel: starts the first battle of a new player.</summary>
public class FirstBattleButton : Component
{
    /// <summary>The application root hands it over.</summary>
    public BattleController? battles;

    /// <summary>Not in the middle of another battle.</summary>
    [Callable]
    public void OnClick()
    {
        if (kq.BattleScene.FightUtil.curScene == null)
            battles?.OnEnterFirstBattleScene();
    }
}

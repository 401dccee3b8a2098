/// <summary>On the anchor that carries a floating text.</summary>
[Authored]
public class BattleText : Component
{
    /// <summary>What the text hangs from: a child of <see cref="root"/>.</summary>
    public Transform text_pos;

    /// <summary>What moves between the pool and the screen.</summary>
    public Transform root;
}

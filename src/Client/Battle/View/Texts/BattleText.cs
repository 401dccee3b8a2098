/// <summary>The component on the anchor that carries a floating text.</summary>
[Authored]
public class BattleText : Component
{
    /// <summary>The parent of the text: a child of <see cref="root"/>.</summary>
    public Transform text_pos;

    /// <summary>The transform that moves between the pool and the screen.</summary>
    public Transform root;
}

/// <summary>An image that shows a second sprite while it is switched on; templates wire a toggle to <see cref="Toggle"/>.</summary>
public sealed class ToggleImage : Image
{
    [Authored]
    public Sprite? sprite2;

    [Callable]
    public void Toggle(bool toggle) => OverrideSprite = toggle ? sprite2 : null;
}

/// <summary>Switches a text between two colours; templates wire a toggle to <see cref="onChange"/>.</summary>
[Authored]
public sealed class TextColorToggle : Component
{
    public Text? target;
    public Color selected;
    public Color normal;

    [Callable]
    public void onChange(bool sel)
    {
        if (LoggerHelper.CheckLogLv(LogLevel.DEBUG))
            Log.Info("on change:" + sel);
        target?.Color = sel ? selected : normal;
    }
}

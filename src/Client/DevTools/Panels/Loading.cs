/// <summary>Names the bar and the text of a loading template. It does nothing with them.</summary>
[Authored]
public class Loading : Component
{
    public Slider? foreGround;
    public Text? info;
}

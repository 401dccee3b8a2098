/// <summary>Holds the bar and the text of a loading template. Nothing here uses it; it is kept for templates that name it.</summary>
[Authored]
public class Loading : Component
{
    public Slider? foreGround;
    public Text? info;
}

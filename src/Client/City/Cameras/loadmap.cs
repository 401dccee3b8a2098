/// <summary>The city's background, whose pieces load as they come near the view.</summary>
[LuaVisible]
public class loadmap : Component
{
    public void enterMap() => NotBuilt.Log();

    public void outmap() => NotBuilt.Log();
}

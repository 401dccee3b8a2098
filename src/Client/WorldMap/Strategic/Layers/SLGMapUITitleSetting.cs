/// <summary>A marker component that templates of the world map's titles may carry; it does nothing.</summary>
[Authored]
public class SLGMapUITitleSetting : Component;

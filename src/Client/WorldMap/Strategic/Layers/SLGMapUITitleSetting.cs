/// <summary>A mark that templates of the world map's titles may carry. It does nothing.</summary>
[Authored]
public class SLGMapUITitleSetting : Component;

/// <summary>The window stack.</summary>
[LuaVisible("IUILayer")]
public interface IUILayer;

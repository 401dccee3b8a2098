/// <summary>
/// Gives IUILayer a concrete class, adding no members of its own.
/// </summary>
public class UILayer : IUILayer;

/// <summary>An empty hook for preloading a scene's effects. Nothing here uses it; effects are loaded when they are first shown.</summary>
public static class SceneResPreLoader
{
    public static void PreLoadEffectRes(IEnumerable<object> roles) { }
}

/// <summary>Effects of a scene are loaded when they are first shown.</summary>
public static class SceneResPreLoader
{
    public static void PreLoadEffectRes(IEnumerable<object> roles) { }
}

namespace Engine;

/// <summary>Animators and clip players of a frame: state behaviours and clip events fire here, joints are final after it.</summary>
internal static class AnimationFrame
{
    public static void Run() { }
    public static void Reset() { }
}

namespace Engine;

/// <summary>Pictures drawn by hand: copies, passes, blurred captures.</summary>
public static class ScreenEffects
{
    /// <summary>A null target is the screen. Materials have numbered passes.</summary>
    public static void Blit(Texture? source, RenderTexture? target, Material? material = null, int pass = 0) => throw new NotImplementedException();
    /// <summary>
    /// The camera's picture, made smaller by the shifts and blurred in the material's passes 0 to 4. Arrives when the camera has
    /// drawn; the receiver releases it.
    /// </summary>
    public static void CaptureBlurred(Camera camera, Material material, int shiftX, int shiftY, Action<RenderTexture> ready) => throw new NotImplementedException();
    /// <summary>The whole screen; call it at the end of a frame.</summary>
    public static Texture2D CaptureScreen() => throw new NotImplementedException();
}

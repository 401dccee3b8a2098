/// <summary>Notices when the world scale of an object has changed by enough to be seen.</summary>
struct WorldScaleWatch()
{
    const float NOTICEABLE = 0.01f;

    float prevScale = -1;

    /// <summary>Returns true at the first call, and when the scale has changed since the last change that was reported.</summary>
    public bool HasChanged(Transform transform, out float scale)
    {
        scale = transform.LossyScale.X;
        if (MathF.Abs(scale - prevScale) <= NOTICEABLE)
            return false;
        prevScale = scale;
        return true;
    }
}

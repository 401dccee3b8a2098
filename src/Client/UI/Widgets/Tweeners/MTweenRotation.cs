/// <summary>Tweens the local rotation in Euler degrees, each angle for itself.</summary>
public partial class MTweenRotation : MTweenValue<Vector3>
{
    public override Vector3 value
    {
        get => Transform.LocalEulerAngles;
        set => Transform.LocalEulerAngles = value;
    }

    public static MTweenRotation Begin(GameObject go, float duration, Quaternion rot) =>
        Begin<MTweenRotation>(go, duration, Rotations.ToEuler(rot));

    protected override void OnUpdate(float factor, bool isFinished) => value = Vector3.Lerp(from, to, Math.Clamp(factor, 0, 1));
}

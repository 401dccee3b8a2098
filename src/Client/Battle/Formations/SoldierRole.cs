namespace kq;

/// <summary>
/// A hero-like record of one soldier, without a model or a position. Nothing here uses it; a soldier on the field is a
/// <see cref="SoldierCtrl"/>.
/// </summary>
public class SoldierRole : Role
{
    public new HeroConfig? cfg;
    public new SoldierCtrl? ctrl;

    public override Vector3 Position
    {
        get => throw new NotImplementedException();
        set => throw new NotImplementedException();
    }

    public override Quaternion Rotation
    {
        get => throw new NotImplementedException();
        set => throw new NotImplementedException();
    }

    public override Vector3 Scale
    {
        get => throw new NotImplementedException();
        set => throw new NotImplementedException();
    }

    public override void SetBody(Transform? body, bool keepPos) { }

    public override void LookAt(Vector3 dir) => throw new NotImplementedException();

    public override void restLookAt() => throw new NotImplementedException();

    public override bool PlayAnimation(int eStatus) => throw new NotImplementedException();
}

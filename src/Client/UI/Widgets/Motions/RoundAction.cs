/// <summary>Moves its object counter-clockwise around an ellipse.</summary>
[LuaVisible("RoundAction"), Authored]
public class RoundAction : Component
{
    /// <summary>The vertical radius.</summary>
    public float _radius_length = 20;
    public float _radius_lengthX = 30;

    /// <summary>The angular speed in radians a second.</summary>
    public float _angle_speed = 2;
    public float temp_angle;

    /// <summary>The position that was set last.</summary>
    public Vector3 _pos_new;
    public Vector3 _center_pos;

    /// <summary>Whether the centre is where the object stands at the start.</summary>
    public bool _round_its_center = true;
    public bool isStart;

    protected override void OnStart()
    {
        if (_round_its_center)
            _center_pos = Transform.LocalPosition;
    }

    protected override void OnUpdate()
    {
        if (!isStart)
            return;
        temp_angle += _angle_speed * Time.Delta;
        var (sin, cos) = MathF.SinCos(temp_angle);
        _pos_new = new Vector3(_center_pos.X + cos * _radius_lengthX, _center_pos.Y + sin * _radius_length, Transform.LocalPosition.Z);
        Transform.LocalPosition = _pos_new;
    }
}

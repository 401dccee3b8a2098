namespace Engine;

/// <summary>Place, rotation and scale of an object, and its links to parent and children. Euler angles are degrees: roll, then pitch, then yaw.</summary>
public class Transform : EngineObject
{
    internal Transform() { }

    public GameObject GameObject => throw new NotImplementedException();
    public Vector3 Position { get; set; }
    public Vector3 LocalPosition { get; set; }
    public Quaternion Rotation { get; set; }
    public Quaternion LocalRotation { get; set; }
    public Vector3 EulerAngles { get; set; }
    public Vector3 LocalEulerAngles { get; set; }
    public Vector3 LocalScale { get; set; }
    public Vector3 LossyScale => throw new NotImplementedException();
    public Vector3 Forward { get; set; }
    public Vector3 Right => throw new NotImplementedException();
    public Vector3 Up { get; set; }
    public Matrix4x4 LocalToWorld => throw new NotImplementedException();
    public Matrix4x4 WorldToLocal => throw new NotImplementedException();

    public Transform? Parent => throw new NotImplementedException();
    public Transform Root => throw new NotImplementedException();
    public int ChildCount => throw new NotImplementedException();
    /// <summary>Drawing order in a canvas, order of walks everywhere.</summary>
    public int SiblingIndex { get; set; }
    public Transform GetChild(int index) => throw new NotImplementedException();
    /// <summary>A relative path; inactive children are found too.</summary>
    public Transform? Find(string path) => throw new NotImplementedException();
    public bool IsChildOf(Transform other) => throw new NotImplementedException();
    public void SetParent(Transform? parent, bool keepWorld) => throw new NotImplementedException();
    public void SetAsFirstSibling() => throw new NotImplementedException();
    public void SetAsLastSibling() => throw new NotImplementedException();
    public void DetachChildren() => throw new NotImplementedException();
    /// <summary>Position zero, no rotation, scale one.</summary>
    public void ResetLocal() => throw new NotImplementedException();

    public Vector3 TransformPoint(Vector3 local) => throw new NotImplementedException();
    public Vector3 InverseTransformPoint(Vector3 world) => throw new NotImplementedException();
    public Vector3 TransformDirection(Vector3 local) => throw new NotImplementedException();
    public Vector3 InverseTransformDirection(Vector3 world) => throw new NotImplementedException();
    public void LookAt(Vector3 target, Vector3? up = null) => throw new NotImplementedException();
    /// <summary>Turns about the object's own axes by Euler degrees.</summary>
    public void Rotate(Vector3 eulerAngles) => throw new NotImplementedException();
    /// <summary>Turns about an axis through a world point.</summary>
    public void RotateAround(Vector3 point, Vector3 axis, float degrees) => throw new NotImplementedException();
    public void Translate(Vector3 offset, bool world = false) => throw new NotImplementedException();
}

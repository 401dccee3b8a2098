/// <summary>The local position, scale and rotation that a script asks for.</summary>
readonly record struct Placement(Vector3 Position, Vector3 Scale, Quaternion Rotation)
{
    public static Placement Neutral => new(Vector3.Zero, Vector3.One, Quaternion.Identity);

    public static Placement Of(Transform placed) => new(placed.LocalPosition, placed.LocalScale, placed.LocalRotation);

    /// <summary>
    /// Returns the placement scaled by the model's row in the table of general models; unchanged when the path has no row.
    /// </summary>
    public Placement WithTableScale(string prefab)
    {
        const float PANEL_SCALE = 0.54f / 1.2f;
        var row = ConfigAsset.Instance.GetById<GeneralModelConfig>(TemplatePath.Last(prefab));
        return row == null ? this : this with { Scale = Scale * row.roleSca * PANEL_SCALE };
    }

    public void ApplyTo(Transform? model)
    {
        if (model == null)
            return;
        model.LocalPosition = Position;
        model.LocalScale = Scale;
        model.LocalRotation = Rotation;
    }

    public void PutUnder(Transform? parent, GameObject model)
    {
        model.Transform.SetParent(parent, false);
        ApplyTo(model.Transform);
    }
}

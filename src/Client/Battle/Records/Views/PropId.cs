namespace kq.model;

/// <summary>
/// Gives a property of a hero its number and description. Nothing here uses it; the scripts compute the heroes' properties.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class PropId(int id, string desc) : Attribute
{
    public int Id => id;
    public string Desc => desc;
}

/// <summary>Marks a public property that <see cref="Context"/> fills.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class InjectAttribute : Attribute;

namespace Engine;

/// <summary>
/// Opens a field or property to templates; on a class, all its public fields. A marked class that is no component is a record
/// that templates may nest. Templates say the member's name, the first letter in either case.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class AuthoredAttribute : Attribute;

/// <summary>
/// Opens a method to template wiring, named messages, clip events and <see cref="Component.Invoke"/>. At most one parameter. A second
/// method of the same name may take one more: a wired control then adds the value that it reports.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CallableAttribute : Attribute;

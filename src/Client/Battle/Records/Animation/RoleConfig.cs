namespace kq;

/// <summary>An empty record for a hero's settings. Nothing here uses it; <see cref="cUnitConfig"/> holds a unit's table row.</summary>
public class RoleConfig;

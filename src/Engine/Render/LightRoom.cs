namespace Engine;

/// <summary>
/// Keeps the lighting at and below its object apart from the scene's. Cameras in the room draw with its lights only and without ground
/// shadows; no other camera draws with them. Lights and cameras find their room when they are enabled or change their parent.
/// </summary>
public sealed class LightRoom : Component;

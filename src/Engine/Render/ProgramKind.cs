namespace Engine;

/// <summary>How vertices get their position in the world.</summary>
internal enum Geometry
{
    /// <summary>Sprites, canvases and particles, whose vertices are in world space already.</summary>
    Stream,

    /// <summary>One matrix for the whole mesh.</summary>
    Rigid,

    /// <summary>Each vertex follows a single bone, as in a puppet of rigid parts.</summary>
    OneBone,

    /// <summary>Each vertex follows up to four bones.</summary>
    BlendedBones,
}

/// <summary>What differs between the programs of one effect.</summary>
/// <param name="Slots">Textures that one call can choose from; without any, the picture is plain white.</param>
/// <param name="OneSun">A single directional light, as most scenes have: the other lights are not worked out for each pixel.</param>
internal readonly record struct ProgramKind(
    Geometry Geometry,
    int Keywords = 0,
    int Pass = 0,
    int Slots = 1,
    bool Shadow = false,
    bool Mask = false,
    bool OneSun = false
);

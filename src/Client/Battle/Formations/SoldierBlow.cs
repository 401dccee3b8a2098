namespace kq;

/// <summary>How far a soldier is with the blow that it was last told to strike.</summary>
enum SoldierBlow
{
    None,

    /// <summary>The attack clip is about to begin. No motion may take its place.</summary>
    Due,
    Striking,
}

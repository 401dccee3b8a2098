using System.Numerics;

namespace ContentBuilder;

/// <summary>One value of one joint that poses can set.</summary>
readonly record struct Channel(Joint Joint, Channel.Kinds Kind)
{
    public enum Kinds
    {
        /// <summary>Offset from its place at rest.</summary>
        Move,

        /// <summary>Degrees, against its parent.</summary>
        Turn,
        Size,

        /// <summary>Where a hand or foot is in the figure's space; the two joints above it bend to get there.</summary>
        At,

        /// <summary>Degrees in the figure's space, however its parents are turned.</summary>
        Aim,
    }

    /// <summary>The value in a key that does not mention it.</summary>
    public Vector3 Default =>
        Kind switch
        {
            Kinds.Size => Vector3.One,
            Kinds.At => Joint.ToCarrier().Translation,
            _ => Vector3.Zero,
        };
}

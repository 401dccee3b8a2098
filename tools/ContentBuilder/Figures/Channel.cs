using System.Numerics;

namespace ContentBuilder;

/// <summary>One value of one joint that poses can set.</summary>
readonly record struct Channel(Joint Joint, Channel.Kinds Kind)
{
    public enum Kinds
    {
        /// <summary>The joint's offset from its position at rest.</summary>
        Move,

        /// <summary>The joint's rotation in degrees, relative to its parent.</summary>
        Turn,
        Size,

        /// <summary>The position of a hand or foot in the figure's space; the two joints above it bend to get there.</summary>
        At,

        /// <summary>The joint's rotation in degrees in the figure's space, however its parents are turned.</summary>
        Aim,
    }

    /// <summary>The channel's value in a key that does not set the channel.</summary>
    public Vector3 Default =>
        Kind switch
        {
            Kinds.Size => Vector3.One,
            Kinds.At => Joint.ToCarrier().Translation,
            _ => Vector3.Zero,
        };
}

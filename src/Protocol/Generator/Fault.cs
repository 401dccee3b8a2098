using System;

namespace Protocol.Generator;

/// <summary>A mistake in a .proto file, which becomes a build error at its place.</summary>
internal sealed class Fault(Place place, string message) : Exception(message)
{
    public Place Place { get; } = place;
}

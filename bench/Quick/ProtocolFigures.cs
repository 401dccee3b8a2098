/*
 * Sets a message codec beside Google.Protobuf and protobuf-net, for writing and reading a small
 * message and a list. Each of these four jobs has three rows that call one shared CodecBenchmarks;
 * the indented rows are there for comparison and carry null where the codec's own row carries a
 * number. Figure.Nanoseconds passes each delegate a count, and the delegate makes that many calls.
 * The first row stands apart, as it times a single look-up in the message registry.
 */
using System.Diagnostics;
using ProtoCmd;

namespace Bench.Quick;

internal static class ProtocolFigures
{
    /// <summary>
    /// Shared by all rows but the first, so a benchmark method must leave it fit for the next one
    /// to use.
    /// </summary>
    private static readonly CodecBenchmarks Codec = new();

    public static readonly Figure[] Figures =
    [
        new("first use of the message registry", 5, "ms", FirstLookup, IsCold: true),
        new(
            "write a small message",
            10,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    // The count is compared before it is lowered, so n = 3 gives three passes and
                    // n = 0 gives none.
                    while (n-- > 0)
                        Codec.WriteSmall();
                })
        ),
        new(
            "  Google.Protobuf",
            null,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.WriteSmallGoogle();
                })
        ),
        new(
            "  protobuf-net",
            null,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.WriteSmallProtobufNet();
                })
        ),
        new(
            "read a small message",
            20,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.ReadSmall();
                })
        ),
        new(
            "  Google.Protobuf",
            null,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.ReadSmallGoogle();
                })
        ),
        new(
            "  protobuf-net",
            null,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.ReadSmallProtobufNet();
                })
        ),
        new(
            "write a list of 3 KB",
            5000,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    // The unit stays nanoseconds so that lists and small messages compare
                    // directly: 5,000 is 5 µs a list, 500 times the number for writing a small
                    // message.
                    while (n-- > 0)
                        Codec.WriteList();
                })
        ),
        new(
            "  Google.Protobuf",
            null,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.WriteListGoogle();
                })
        ),
        new(
            "  protobuf-net",
            null,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.WriteListProtobufNet();
                })
        ),
        new(
            "read a list of 3 KB",
            12000,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.ReadList();
                })
        ),
        new(
            "  Google.Protobuf",
            null,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.ReadListGoogle();
                })
        ),
        new(
            "  protobuf-net",
            null,
            "ns",
            () =>
                Figure.Nanoseconds(n =>
                {
                    while (n-- > 0)
                        Codec.ReadListProtobufNet();
                })
        ),
    ];

    private static Reading FirstLookup()
    {
        // Has to come before any other use of the registry in the process, since whatever is set
        // up on first use is paid for once. A second call would time the bare look-up.
        long start = Stopwatch.GetTimestamp();
        CommandFactory.getType(7, 18);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}

/*
 * Checks the frame codec CmdBuilder by writing commands into memory and reading them back. Write
 * turns one command into the bytes of one frame, Raw makes a command with a chosen body, and
 * Reader makes a codec whose callback collects decoded commands in received. The tests join such
 * frames, or random bytes, into a stream, read it and compare received with what was sent. A test
 * that expects typed commands must create a ServerHandler first, because its constructor lists the
 * types to decode.
 */
using Common;
using ProtoCmd;
using Xunit;

public class FrameTests : GameTest
{
    /// <summary>
    /// Filled by the codec from Reader in order of arrival; xUnit makes a new instance for each
    /// test case, so it starts empty.
    /// </summary>
    readonly List<BaseCmd> received = [];

    CmdBuilder Reader(string? key = null, Dictionary<int, int>? exclude = null)
    {
        var codec = new CmdBuilder { recvCallback = received.Add };
        codec.SetKey(key);
        codec.SetLuaExcludeCmdDict(exclude);
        return codec;
    }

    /// <summary>
    /// Uses a new codec for each command, so frames joined by a test share no state from the
    /// writing side.
    /// </summary>
    static byte[] Write(BaseCmd cmd, string? key = null)
    {
        var codec = new CmdBuilder();
        codec.SetKey(key);
        var stream = new MemoryStream();
        codec.write(stream, cmd);
        return stream.ToArray();
    }

    static ByteCmd Raw(uint category, uint number, params byte[] body) =>
        new()
        {
            cmdVal = category,
            paramVal = number,
            data = body,
        };

    [Fact]
    public void A_frame_carries_length_number_category_and_body()
    {
        // The length 4 comes first, low byte first, and counts the number 05, the category 03 and
        // the two body bytes; the fourth byte has its highest bit set. With a key the length stays
        // 4, the fourth byte becomes 90 and the rest differs.
        Assert.Equal(Convert.FromHexString("0400008005030801"), Write(Raw(3, 5, 8, 1)));
        byte[] enciphered = Write(Raw(3, 5, 8, 1), "key");
        Assert.Equal(Convert.FromHexString("04000090"), enciphered[..4]);
        Assert.NotEqual(Convert.FromHexString("05030801"), enciphered[4..]);
    }

    [Theory]
    [InlineData(null, 1)]
    [InlineData("key", 1)]
    [InlineData("key", 5)]
    [InlineData("key", 1000)]
    public void Frames_arrive_in_order_however_the_stream_is_cut(string? key, int piece)
    {
        // Bodies grow from 0 to 2093 bytes, so even pieces of 1000 bytes cut some frames, while
        // small frames can share a piece. The number wraps at 256 because one byte carries it.
        var sent = Enumerable.Range(0, 300).Select(i => Raw(14, (uint)i % 256, new byte[i * 7])).ToList();
        var stream = new Pieces(sent.SelectMany(cmd => Write(cmd, key)).ToArray(), piece);
        CmdBuilder codec = Reader(key);
        while (codec.read(stream)) { }
        Assert.Equal(
            sent.Select(cmd => (cmd.paramVal, cmd.data!.Length)),
            received.Select(cmd => (cmd.paramVal, ((ByteCmd)cmd).data!.Length))
        );
    }

    [Fact]
    public void Every_processor_gets_its_messages()
    {
        _ = new ServerHandler();
        foreach (var type in typeof(BaseCmdProcessor).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(BaseCmdProcessor))))
        {
            // A processor whose messages are missing from ServerHandler fails below; creating it
            // this way needs a parameterless constructor.
            var processor = (BaseCmdProcessor)Activator.CreateInstance(type)!;
            Assert.True(
                processor.Messages.TrueForAll(message => ServerHandler.IsTyped(message.Category, message.Number)),
                $"{type.Name} is missing in the constructor of {nameof(ServerHandler)}"
            );
        }
    }

    [Fact]
    public void Listed_commands_come_typed_and_raw_and_excluded_ones_not_raw()
    {
        ExpectError("Deserialize  cnt:2");
        _ = new ServerHandler(); // lists the commands that are decoded
        byte[] success = Write(new stServerReturnLoginSuccessCmd { zone = "7" });
        byte[] damaged = Write(Raw(1, 4, 0x22, 200));
        // Keys are category << 8 | number, so 3/1 is 769. The login success comes typed and then
        // raw, the damaged one only raw, the excluded 3/1 not at all, the excluded login failure
        // only typed, and the unlisted 40/2 only raw: five commands in all.
        var exclude = new Dictionary<int, int> { [3 << 8 | 1] = 1, [1 << 8 | 3] = 1 };
        Reader(exclude: exclude)
            .read(
                new MemoryStream([
                    .. success,
                    .. damaged,
                    .. Write(Raw(3, 1)),
                    .. Write(new stServerReturnLoginFailedCmd()),
                    .. Write(Raw(40, 2)),
                ])
            );
        Assert.Equal(
            ["stServerReturnLoginSuccessCmd", "ByteCmd", "ByteCmd", "stServerReturnLoginFailedCmd", "ByteCmd"],
            received.Select(cmd => cmd.GetType().Name)
        );
        Assert.Equal("7", ((stServerReturnLoginSuccessCmd)received[0]).zone);
        Assert.Equal(ByteCmd.ByteCmdTimestamp, received[1].timestampVal);
    }

    [Fact]
    public void Commands_that_cannot_be_sent_write_nothing()
    {
        // The largest frame: 4 bytes of header, 2 of number and category and 65530 of body make
        // 65536. One body byte more is refused, as is a typed message whose field alone has 65530
        // bytes.
        Assert.Equal(65536, Write(Raw(1, 1, new byte[65530])).Length);
        var stream = new MemoryStream();
        var codec = new CmdBuilder();
        Assert.Throws<InvalidOperationException>(() => codec.write(stream, Raw(1, 1, new byte[65531])));
        Assert.Throws<InvalidOperationException>(() => codec.write(stream, new stMobileLoginUserCmd { str = new byte[65530] }));
        Assert.Throws<InvalidOperationException>(() => codec.write(stream, new ByteCmd()));
        // A refused command must not leave part of a frame behind, or the receiver would misread
        // what follows.
        Assert.Equal(0, stream.Length);
    }

    [Fact]
    public void Noise_ends_the_connection_or_yields_commands()
    {
        // The fixed seed gives the same noise in each run. InvalidDataException is the one failure
        // allowed; another exception fails the test.
        var random = new Random(3);
        for (int round = 0; round < 300; round++)
        {
            byte[] noise = new byte[random.Next(1, 3000)];
            random.NextBytes(noise);
            try
            {
                var stream = new Pieces(noise, random.Next(1, 500));
                CmdBuilder codec = Reader(round % 2 == 0 ? "key" : null);
                while (codec.read(stream)) { }
            }
            catch (InvalidDataException) { }
        }
        // A length of 1 cannot hold both number and category, so this frame must be refused; the
        // loop above would pass even if nothing were.
        Assert.Throws<InvalidDataException>(() => Reader().read(new MemoryStream([1, 0, 0, 0x80, 1, 1])));
    }

    /// <summary>A stream that gives at most a few bytes at a time, like a slow connection.</summary>
    sealed class Pieces(byte[] data, int piece) : MemoryStream(data)
    {
        public override int Read(byte[] buffer, int offset, int count) => base.Read(buffer, offset, Math.Min(count, piece));
    }
}

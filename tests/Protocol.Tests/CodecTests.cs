/*
 * Tests how records are written to bytes and read back, using RecordFiller to make and encode
 * them. Fixed vectors pin the exact bytes, and a second library, set up from MessageSchema, guards
 * against mistakes that our reader and writer might share. The remaining tests feed damaged, odd
 * or oversized input and check that it is refused with the right exception or kept intact. The
 * random tests use fixed seeds, so a failure can be repeated.
 */
using System.Text.Json;
using ProtoBuf.Meta;
using ProtoCmd;
using Xunit;
using ztmap;

public class CodecTests
{
    /// <summary>
    /// Each vector names a class, the members to set and the bytes as hex. The filled record must
    /// encode to exactly those bytes, and the bytes must decode to an equal record.
    /// </summary>
    [Fact]
    public void Bodies_match_the_recorded_bytes()
    {
        using Stream file = typeof(CodecTests).Assembly.GetManifestResourceStream("vectors.json")!;
        foreach (JsonElement vector in JsonDocument.Parse(file).RootElement.EnumerateArray())
        {
            Type type = typeof(ProtoRecord).Assembly.GetType("ProtoCmd." + vector.GetProperty("type").GetString(), throwOnError: true)!;
            ProtoRecord expected = RecordFiller.Create(type, vector.GetProperty("set"));
            byte[] body = Convert.FromHexString(vector.GetProperty("hex").GetString()!.Replace(" ", ""));
            // A vector marked decodeOnly holds bytes that must be readable but need not be what
            // our writer produces.
            if (!vector.TryGetProperty("decodeOnly", out _))
                Assert.Equal(body, RecordFiller.Encode(expected));

            var read = (ProtoRecord)Activator.CreateInstance(type)!;
            read.Read(body);
            Assert.Equivalent(expected, read, strict: true);
        }
    }

    /// <summary>
    /// Sends each class through both codecs: ours writes, theirs reads and writes, ours reads and
    /// writes again. The first and last bytes must be equal, so a field lost or changed on the way
    /// shows up under the name of its class.
    /// </summary>
    [Fact]
    public void Every_class_agrees_with_another_protocol_buffers_library()
    {
        var random = new Random(1);
        RuntimeTypeModel other = DescribeTo(RuntimeTypeModel.Create());
        foreach (Type type in RecordFiller.Classes)
        {
            byte[] body = RecordFiller.Encode(RecordFiller.Create(type, random));
            object theirs = other.Deserialize(type, body);
            var stream = new MemoryStream();
            other.Serialize(stream, theirs);
            var ours = (ProtoRecord)Activator.CreateInstance(type)!;
            ours.Read(stream.ToArray());
            Assert.True(body.AsSpan().SequenceEqual(RecordFiller.Encode(ours)), type.Name);
        }
    }

    /// <summary>
    /// Describes all classes to the independent codec that ours is compared with. Field numbers and names come from the schema that scripts
    /// use, so the schema is checked against the classes too.
    /// </summary>
    private static RuntimeTypeModel DescribeTo(RuntimeTypeModel model)
    {
        model.AutoCompile = false;
        model.MaxDepth = 100;
        foreach (Type type in RecordFiller.Classes)
        {
            // Without default behaviour the library takes no members from the class itself; only
            // the fields added below count.
            MetaType described = model.Add(type, applyDefaultBehaviour: false);
            foreach (FieldSchema field in MessageSchema.Find(type.Name)!.Fields)
            {
                ValueMember member = described.AddField(field.Number, field.Name);
                // Only lists of UInt32 are packed, with one key for the whole list. Other lists
                // repeat the key for each element.
                member.IsPacked = field is { IsList: true, Kind: FieldKind.UInt32 };
                // A field that is left out reads as its default, so the library must be told of
                // any default that is not zero.
                if (field.Default != 0)
                    member.DefaultValue = field.Default;
            }
        }
        return model;
    }

    /// <summary>
    /// Overwrites some bytes, cuts the body at a random length and reads the rest. Only
    /// InvalidDataException is caught, so any other exception fails the test. A damaged body may
    /// still be readable, which is why refusals are counted and not demanded each time.
    /// </summary>
    [Fact]
    public void Damaged_bodies_are_refused_and_nothing_else_happens()
    {
        var random = new Random(2);
        int refused = 0;
        for (int round = 0; round < 6000; round++)
        {
            Type type = RecordFiller.Classes[round % RecordFiller.Classes.Length];
            byte[] body = RecordFiller.Encode(RecordFiller.Create(type, random));
            // An empty body has no byte to overwrite, and indexing it would throw.
            if (body.Length == 0)
                continue;
            // Next(4) gives 0 to 3 and the loop includes 0, so one to four bytes are overwritten.
            for (int i = random.Next(4); i >= 0; i--)
                body[random.Next(body.Length)] = (byte)random.Next(256);
            try
            {
                ((ProtoRecord)Activator.CreateInstance(type)!).Read(body.AsSpan(0, random.Next(body.Length + 1)));
            }
            catch (InvalidDataException)
            {
                refused++;
            }
        }
        // Makes sure that the damage really reaches the reader's checks in a good share of the
        // rounds.
        Assert.True(refused > 500);
    }

    /// <summary>
    /// The second case has a length of 2^64 - 1, which would be -1 as a signed number. In the
    /// fourth, a sound text of one letter comes before the bad key. In the last, field 30 opens two
    /// groups and closes only one.
    /// </summary>
    [Theory]
    [InlineData("2A FF FF FF FF 07")] // a text of 2 GB
    [InlineData("32 FF FF FF FF FF FF FF FF FF 01")]
    [InlineData("FF FF FF FF FF FF FF FF FF FF 01")] // a number of eleven bytes
    [InlineData("22 01 41 00")] // field number 0
    [InlineData("F3 01 F3 01 F4 01")] // a group that does not end
    public void Lengths_and_keys_are_checked_before_use(string hex) =>
        Assert.Throws<InvalidDataException>(() => new stServerReturnLoginSuccessCmd().Read(Convert.FromHexString(hex.Replace(" ", ""))));

    [Fact]
    public void Repeated_and_unknown_fields()
    {
        var login = new stMobileLoginUserCmd();
        // 2A is field 5 with a length. It comes twice, and the later value replaces the earlier
        // one.
        login.Read([0x2A, 1, 7, 0x2A, 2, 8, 9]);
        Assert.Equal(new byte[] { 7, 8, 9 }, login.str);

        var list = new stFriendBatchDel();
        // 28 is field 5 as a single number and 2A is the same field packed; both forms add to one
        // list.
        list.Read([0x28, 3, 0x2A, 2, 4, 5]);
        Assert.Equal([3u, 4, 5], list.friendIDs);

        var quit = new stBattleQuitUserCmd();
        // Field 100 with two bytes, field 101 as the number 9, and field 101 again as a group
        // around 08 01.
        byte[] unknown = [0xA2, 6, 2, 1, 2, 0xA8, 6, 9, 0xAB, 6, 0x08, 1, 0xAC, 6];
        quit.Read([.. unknown, 0x18, 5]);
        // Unknown fields are kept byte for byte and written after the known ones, although they
        // came first.
        Assert.Equal([0x18, 5, .. unknown], RecordFiller.Encode(quit));
    }

    [Fact]
    public void A_body_never_grows_beyond_its_buffer()
    {
        var login = new stMobileLoginUserCmd { str = new byte[100] };
        // 100 bytes of content, one for the key and one for the length make 102; a buffer of 101
        // must fail.
        Assert.Equal(102, login.Write(new byte[102]));
        Assert.Throws<InvalidOperationException>(() => login.Write(new byte[101]));
        Assert.Throws<InvalidOperationException>(() => RecordFiller.Encode(new stGetUnionCityPosRet { city = { null! } }));
    }

    /// <summary>
    /// Covers a map with records nested inside lists. The version -1 checks the sign, and visible
    /// checks the flag.
    /// </summary>
    [Fact]
    public void Tile_maps_keep_flags_and_negative_numbers()
    {
        var map = new Map
        {
            version = -1,
            width = 3,
            layers =
            {
                new Layer
                {
                    name = "marks",
                    visible = true,
                    data = [1],
                    tileset = new() { tiles = { new() { id = 7 } } },
                },
            },
        };
        var read = new Map();
        read.Read(RecordFiller.Encode(map));
        Assert.Equivalent(map, read, strict: true);
    }
}

/*
 * Times writing and reading of the same two messages with the project's own codec, Google.Protobuf
 * and protobuf-net. The constructor encodes both messages once with the own codec; those bytes
 * feed the read benchmarks of all three libraries and the parsers that build the Google messages.
 * The own codec and Google write into one shared buffer, while protobuf-net writes into a stream
 * of the same size.
 */
using BenchmarkDotNet.Attributes;
using Google.Protobuf;
using ProtoBuf.Meta;
using ProtoCmd;

namespace Bench;

/// <summary>The message codec beside two other libraries: one small battle event, and a list of 3 KB.</summary>
[MemoryDiagnoser]
public class CodecBenchmarks
{
    private readonly byte[] buffer = new byte[65536];
    private readonly MemoryStream stream = new(new byte[65536]);
    private readonly RuntimeTypeModel model = DescribeClasses();

    private readonly stBattleKillOneUserCmd small = new()
    {
        attackerID = 3,
        targetID = 12,
        recoverType = 1,
        recoverValue = 90,
    };
    private readonly stOutCityBuildingListUserCmd list = NewList();
    private readonly Rivals.Kill smallRival;
    private readonly Rivals.BuildingList listRival;
    private readonly byte[] smallBody;
    private readonly byte[] listBody;

    public CodecBenchmarks()
    {
        // Write returns the number of bytes it wrote. A range of an array is a copy, so smallBody
        // stays intact when the next line, and later the benchmarks, overwrite the buffer.
        smallBody = buffer[..small.Write(buffer)];
        listBody = buffer[..list.Write(buffer)];
        smallRival = Rivals.Kill.Parser.ParseFrom(smallBody);
        listRival = Rivals.BuildingList.Parser.ParseFrom(listBody);
    }

    [Benchmark]
    public int WriteSmall() => small.Write(buffer);

    [Benchmark]
    public int WriteList() => list.Write(buffer);

    [Benchmark]
    public object ReadSmall() => Read(new stBattleKillOneUserCmd(), smallBody);

    [Benchmark]
    public object ReadList() => Read(new stOutCityBuildingListUserCmd(), listBody);

    /// <summary>
    /// Google's WriteTo wants a span of exactly the encoded size and throws otherwise, hence the
    /// slice.
    /// </summary>
    [Benchmark]
    public void WriteSmallGoogle() => smallRival.WriteTo(buffer.AsSpan(0, smallBody.Length));

    [Benchmark]
    public void WriteListGoogle() => listRival.WriteTo(buffer.AsSpan(0, listBody.Length));

    [Benchmark]
    public object ReadSmallGoogle() => Rivals.Kill.Parser.ParseFrom(smallBody);

    [Benchmark]
    public object ReadListGoogle() => Rivals.BuildingList.Parser.ParseFrom(listBody);

    [Benchmark]
    public void WriteSmallProtobufNet() => Write(small);

    [Benchmark]
    public void WriteListProtobufNet() => Write(list);

    [Benchmark]
    public object ReadSmallProtobufNet() => model.Deserialize<stBattleKillOneUserCmd>(smallBody.AsSpan());

    [Benchmark]
    public object ReadListProtobufNet() => model.Deserialize<stOutCityBuildingListUserCmd>(listBody.AsSpan());

    internal static stOutCityBuildingListUserCmd NewList()
    {
        var list = new stOutCityBuildingListUserCmd { size = 230 };
        // The remainders vary the values: entry 75 gets tempid 1075, level 15, x 15 and y 5.
        for (uint i = 0; i < list.size; i++)
            list.data.Add(
                new()
                {
                    id = i,
                    tempid = 1000 + i,
                    level = i % 30,
                    x = i % 60,
                    y = i % 70,
                }
            );
        return list;
    }

    private static ProtoRecord Read(ProtoRecord record, byte[] body)
    {
        // Returning the filled record hands it to BenchmarkDotNet, which keeps the JIT compiler
        // from dropping the work.
        record.Read(body);
        return record;
    }

    private void Write<T>(T record)
    {
        // The stream lies over a fixed array and cannot grow, so without the rewind repeated
        // writes would run past its end and throw.
        stream.Position = 0;
        model.Serialize(stream, record);
    }

    private static RuntimeTypeModel DescribeClasses()
    {
        RuntimeTypeModel model = RuntimeTypeModel.Create();
        // With the default behaviour off, protobuf-net knows only the members added here, by the
        // numbers and names of the codec's schema. Fields whose Default is not 0 are left out.
        foreach (Type type in new[] { typeof(stBattleKillOneUserCmd), typeof(stOutCityBuilding), typeof(stOutCityBuildingListUserCmd) })
        foreach (FieldSchema field in MessageSchema.Find(type.Name)!.Fields.Where(f => f.Default == 0))
            model.Add(type, applyDefaultBehaviour: false).AddField(field.Number, field.Name);
        model.CompileInPlace();
        return model;
    }
}

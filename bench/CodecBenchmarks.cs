using BenchmarkDotNet.Attributes;
using Google.Protobuf;
using ProtoBuf.Meta;
using ProtoCmd;

namespace Bench;

/// <summary>The message codec beside two other libraries: one small battle event, and a list of 3 KB.</summary>
[MemoryDiagnoser]
public class CodecBenchmarks
{
    private readonly byte[] _buffer = new byte[65536];
    private readonly MemoryStream _stream = new(new byte[65536]);
    private readonly RuntimeTypeModel _model = DescribeClasses();

    private readonly stBattleKillOneUserCmd _small = new()
    {
        attackerID = 3,
        targetID = 12,
        recoverType = 1,
        recoverValue = 90,
    };
    private readonly stOutCityBuildingListUserCmd _list = NewList();
    private readonly Rivals.Kill _smallRival;
    private readonly Rivals.BuildingList _listRival;
    private readonly byte[] _smallBody;
    private readonly byte[] _listBody;

    public CodecBenchmarks()
    {
        _smallBody = _buffer[.._small.Write(_buffer)];
        _listBody = _buffer[.._list.Write(_buffer)];
        _smallRival = Rivals.Kill.Parser.ParseFrom(_smallBody);
        _listRival = Rivals.BuildingList.Parser.ParseFrom(_listBody);
    }

    [Benchmark]
    public int WriteSmall() => _small.Write(_buffer);

    [Benchmark]
    public int WriteList() => _list.Write(_buffer);

    [Benchmark]
    public object ReadSmall() => Read(new stBattleKillOneUserCmd(), _smallBody);

    [Benchmark]
    public object ReadList() => Read(new stOutCityBuildingListUserCmd(), _listBody);

    [Benchmark]
    public void WriteSmallGoogle() => _smallRival.WriteTo(_buffer.AsSpan(0, _smallBody.Length));

    [Benchmark]
    public void WriteListGoogle() => _listRival.WriteTo(_buffer.AsSpan(0, _listBody.Length));

    [Benchmark]
    public object ReadSmallGoogle() => Rivals.Kill.Parser.ParseFrom(_smallBody);

    [Benchmark]
    public object ReadListGoogle() => Rivals.BuildingList.Parser.ParseFrom(_listBody);

    [Benchmark]
    public void WriteSmallProtobufNet() => Write(_small);

    [Benchmark]
    public void WriteListProtobufNet() => Write(_list);

    [Benchmark]
    public object ReadSmallProtobufNet() => _model.Deserialize<stBattleKillOneUserCmd>(_smallBody.AsSpan());

    [Benchmark]
    public object ReadListProtobufNet() => _model.Deserialize<stOutCityBuildingListUserCmd>(_listBody.AsSpan());

    internal static stOutCityBuildingListUserCmd NewList()
    {
        var list = new stOutCityBuildingListUserCmd { size = 230 };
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
        record.Read(body);
        return record;
    }

    private void Write<T>(T record)
    {
        _stream.Position = 0;
        _model.Serialize(_stream, record);
    }

    private static RuntimeTypeModel DescribeClasses()
    {
        RuntimeTypeModel model = RuntimeTypeModel.Create();
        foreach (Type type in new[] { typeof(stBattleKillOneUserCmd), typeof(stOutCityBuilding), typeof(stOutCityBuildingListUserCmd) })
        foreach (FieldSchema field in MessageSchema.Find(type.Name)!.Fields.Where(f => f.Default == 0))
            model.Add(type, applyDefaultBehaviour: false).AddField(field.Number, field.Name);
        model.CompileInPlace();
        return model;
    }
}

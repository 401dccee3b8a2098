using System.Numerics;

namespace Scripting.Tests;

/// <summary>Ids of 64 bits, which scripts count, compare and use as table keys.</summary>
public class LongIntegerTests : HostTest
{
    const long Exact = 1L << 53;
    static readonly BigInteger Most = ulong.MaxValue;
    static readonly BigInteger Least = long.MinValue;
    readonly Random random = new(7);

    /// <summary>Any two integers, whichever way they came, against the integers of mathematics.</summary>
    [Fact]
    public void TheyCountAndCompareExactly()
    {
        Do(
            """
            function play(a, b)
              local t = { [a] = 'same' }
              return t[b] == 'same', a == b, a < b, a <= b, a + b, a - b, a * b, tostring(a)
            end
            """
        );
        using var play = host.Function("play")!;
        for (int i = 0; i < 20_000; i++)
        {
            BigInteger a = Next();
            BigInteger b = random.Next(4) == 0 ? a + random.Next(-1, 2) : Next();
            if (b < Least || b > Most)
                continue;
            object?[] got = play.Call(Given(a), Given(b))!;
            Assert.Equal((a, b, a == b, a == b, a < b, a <= b), (a, b, got[0], got[1], got[2], got[3]));
            Check(a + b, got[4]);
            Check(a - b, got[5]);
            Check(a * b, got[6]);
            Assert.Equal(a.ToString(), got[7]);
        }
    }

    /// <summary>An integer of any size up to 64 bits, with a sign if that fits.</summary>
    BigInteger Next()
    {
        BigInteger value = (ulong)random.NextInt64() << 1 >> random.Next(64);
        return random.Next(3) == 0 && -value >= Least ? -value : value;
    }

    /// <summary>Hands an integer over in one of the ways that the host has for its size.</summary>
    object Given(BigInteger value)
    {
        if (value > long.MaxValue || (value >= 0 && random.Next(2) == 0))
            return (ulong)value;
        if (BigInteger.Abs(value) <= Exact && random.Next(2) == 0)
            return (double)value;
        return (long)value;
    }

    /// <summary>Checks a result that fits into 64 bits. Two plain numbers give another one, which may be rounded.</summary>
    static void Check(BigInteger expected, object? got)
    {
        if (expected < Least || expected > Most || (got is double && BigInteger.Abs(expected) > Exact))
            return;
        BigInteger number = got switch
        {
            double plain => new BigInteger(plain),
            ulong large => large,
            _ => (long)got!,
        };
        Assert.Equal(expected, number);
    }

    [Theory]
    [InlineData("return id < math.huge, id > -math.huge, id > 0.5, 1e30 > id, id < 0/0", "true true true true false")]
    [InlineData(
        "return id == 1234567890123456789LL, id + 1LL == 1234567890123456790LL, 1LL < id, id == 5, id == 'x', id == nil",
        "true true true false false false"
    )]
    [InlineData("return (id % 1000), id / id, id * 0.5 < id, -id < 0, -(-id) == id", "789 1 true true true")]
    [InlineData(
        "local t = { id, id - 2, id - 1, 5 } table.sort(t, function(a, b) return a - b < 0 end) return t[1], t[2] == id - 2, t[4] == id",
        "5 true true"
    )]
    [InlineData(
        "return 'id ' .. id .. ' ' .. Tool.Long('-9223372036854775808') .. 1700000000000001",
        "id 1234567890123456789 -92233720368547758081700000000000001"
    )]
    public void TheyMixWithOtherNumbers(string code, string expected)
    {
        Assert.Equal(expected, Do("local id = Tool.Long('1234567890123456789') " + code));
    }

    /// <summary>Ids with a time in them have 15 or 16 digits: more than Lua writes.</summary>
    [Theory]
    [InlineData("99999999999999")]
    [InlineData("123456789012345")]
    [InlineData("-1700000000000001")]
    [InlineData("9007199254740992")]
    public void PlainNumbersAreWrittenInFull(string id) => Assert.Equal($"{id} {id}", Do($"return tostring({id}), Tool.Text({id})"));
}

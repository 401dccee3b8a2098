using System.Runtime.CompilerServices;
using System.Text.Json;
using Scripting;
using Xunit;

namespace Client.Tests.Script;

/// <summary>The modules that the host itself offers: message bodies and databases.</summary>
public class NativeModuleTests : ScriptTest
{
    /// <summary>The recorded bodies of the codec's own tests: decoded to tables and encoded again they are the same bytes.</summary>
    [Fact]
    public void EveryRecordedBodySurvivesTheWayThroughScripts()
    {
        using var again = (LuaFunctionRef)
            lua.luaState!.Run("local pb = require('pb') return function(class, body) return pb.encode(class, pb.decode(class, body)) end")![
                0
            ]!;
        int bodies = 0;
        foreach (var vector in JsonDocument.Parse(File.ReadAllText(Recorded())).RootElement.EnumerateArray())
        {
            if (vector.TryGetProperty("decodeOnly", out _))
                continue;
            byte[] body = Convert.FromHexString(vector.GetProperty("hex").GetString()!.Replace(" ", ""));
            string type = vector.GetProperty("type").GetString()!;
            Assert.True(again.Begin(out var call));
            call.Add(type);
            call.Add(body);
            Assert.Equal((type, Convert.ToHexString(body)), (type, Convert.ToHexString(call.Run<byte[]>()!)));
            bodies++;
        }
        Assert.True(bodies > 50);
    }

    static string Recorded([CallerFilePath] string here = "") => Path.Combine(here, "../../../Protocol.Tests/vectors.json");

    [Theory]
    // absent fields read as their defaults, lists may be filled, records nest
    [InlineData(
        "local m = pb.decode('stUserVerifyVerCmd', '\\32\\1') return m.version, m.dwTimestamp, m.byCmd, m.byParam, m.nothing",
        "1 0 1 1 nil"
    )]
    [InlineData(
        "local m = pb.decode('stHandbookListResultCmd', '') m.data[1] = 300 m.type = 5 local b = pb.decode('stHandbookListResultCmd', pb.encode('stHandbookListResultCmd', m)) return b.type, #b.data, b.data[1]",
        "5 1 300"
    )]
    [InlineData("return pb.class(7, 9), pb.class(250, 250)", "stSkillActionUserCmd nil")]
    public void BodiesAreTables(string code, string expected) => Assert.Equal(expected, Do("local pb = require('pb') " + code));

    [Theory]
    [InlineData("pb.encode('stUserVerifyVerCmd', { version = 'x' })", "stUserVerifyVerCmd.version: number expected, got text")]
    [InlineData("pb.encode('stUserVerifyVerCmd', { version = -1 })", "stUserVerifyVerCmd.version: overflow")]
    [InlineData("pb.encode('stNoSuchCmd', {})", "there is no message 'stNoSuchCmd'")]
    [InlineData("pb.decode('stUserVerifyVerCmd', '\\32')", "cut short")]
    public void BadBodiesAreScriptErrors(string code, string expected) =>
        Assert.Contains(expected, Assert.Throws<LuaException>(() => Do("local pb = require('pb') " + code)).Message);

    [Fact]
    public void DatabasesOpenStepAndClose()
    {
        Do($"sqlite = require('lsqlite3') db = sqlite.open('{Folder}/new.db')");
        Assert.Equal(
            "0 0 101 0",
            Do(
                """
                local made = db:exec("create table t(id integer, name text, rate real)")
                local add = db:prepare("insert into t values(?, ?, ?)")
                local bound = add:bind_values(1, '雁回关', 0.5)
                local stepped = add:step()
                add:reset() add:bind_values('9007199254740993', nil, 2) add:step()
                return made, bound, stepped, add:finalize()
                """
            )
        );
        Assert.Equal(
            "1 雁回关 0.5 9007199254740993 true 2",
            Do(
                """
                local rows = {}
                for row in db:nrows("select * from t order by id") do rows[#rows + 1] = row end
                return rows[1].id, rows[1].name, rows[1].rate, tostring(rows[2].id), rows[2].name == nil, #rows
                """
            )
        );
        Assert.Equal(
            "1 雁回关 100 1",
            Do(
                """
                local s = db:prepare("select id, name from t where id = ?")
                s:bind(1, 1)
                local id, name
                for a, b in s:urows() do id, name = a, b end
                local code = s:step()
                return id, name, code, s:get_value(0)
                """
            )
        );
        Assert.Equal(
            "0 4 2:雁回关:name 3 3 1",
            Do(
                """
                local seen, once = {}, 0
                local all = db:exec("select id, name from t where id = 1; select 'more'", function(data, count, texts, names)
                  seen[#seen + 1] = count .. ':' .. tostring(texts[2]) .. ':' .. tostring(names[2])
                  return 0
                end)
                local broken = db:exec("select * from t", function() once = once + 1 return 1 end)
                local add = db:prepare("insert into t values(:id, :name, 1)")
                add:bind_names({ id = 3, name = 'third' }) add:step() add:finalize()
                return all, broken, seen[1], #seen + once, db:last_insert_rowid(), db:changes()
                """
            )
        );
        Assert.Equal(
            "id name id INTEGER 1",
            Do(
                """
                local memory = sqlite.open_memory()
                memory:exec("create table m(id integer, name text); insert into m values(1, 'x')")
                local s = memory:prepare("select * from m")
                local named = s:get_names()
                s:step()
                return named[1], named[2], (s:get_unames()), s:get_types()[1], (s:get_uvalues())
                """
            )
        );
        Assert.Equal("nil 1 no such table: nowhere", Do("local s, code = db:prepare('select 1 from nowhere') return s, code, db:errmsg()"));
        Assert.Contains("no such table", Assert.Throws<LuaException>(() => Do("for r in db:rows('select * from nowhere') do end")).Message);
        Assert.Equal("0 false", Do("return db:close(), db:isopen()"));
        Assert.Contains("closed", Assert.Throws<LuaException>(() => Do("db:exec('select 1')")).Message);
        Assert.Equal("nil 14", Do("local d, code = sqlite.open('/no/such/folder/x.db') return d, code"));
    }
}

/*
 * Checks the modules pb and lsqlite3 as scripts see them: message bodies become tables and bytes
 * again, ids keep their value on different ways into Lua, and databases run queries, script
 * functions and hooks. Chunks return their findings as one text joined by spaces, in which bare
 * codes such as 0, 100 or 101 are SQLite's own results. DatabasesOpenStepAndClose keeps its
 * database in the global db from chunk to chunk, so the order of its steps matters.
 */
using System.Runtime.CompilerServices;
using System.Text.Json;
using System.Text.RegularExpressions;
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
        // One compiled function serves all the bodies. Run returns the chunk's results as a list,
        // of which the function is the first.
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
            // A call is opened anew for each body; the arguments are added in the order of the
            // function's parameters before Run makes the call.
            Assert.True(again.Begin(out var call));
            call.Add(type);
            call.Add(body);
            // The type stands on both sides so that a failure names the message it belongs to.
            Assert.Equal((type, Convert.ToHexString(body)), (type, Convert.ToHexString(call.Run<byte[]>()!)));
            bodies++;
        }
        // Guards against a pass over nothing: an empty or wholly skipped list would leave the loop
        // without a check.
        Assert.True(bodies > 50);
    }

    /// <summary>
    /// The compiler fills in the path of the calling source file. The first .. takes off the file
    /// name, the next two Script and Client.Tests, which leads to the neighbouring Protocol.Tests
    /// whatever the working folder is.
    /// </summary>
    static string Recorded([CallerFilePath] string here = "") => Path.Combine(here, "../../../Protocol.Tests/vectors.json");

    /// <summary>
    /// Defaults differ by field: byCmd and byParam read 1 where dwTimestamp reads 0. A name that
    /// the message lacks gives nil, as does a number pair without a class.
    /// </summary>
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

    /// <summary>
    /// Errors name class and field, and -1 is refused rather than wrapped to a large unsigned
    /// number. The last body is one byte short of the one that decodes above.
    /// </summary>
    [Theory]
    [InlineData("pb.encode('stUserVerifyVerCmd', { version = 'x' })", "stUserVerifyVerCmd.version: number expected, got text")]
    [InlineData("pb.encode('stUserVerifyVerCmd', { version = -1 })", "stUserVerifyVerCmd.version: overflow")]
    [InlineData("pb.encode('stNoSuchCmd', {})", "there is no message 'stNoSuchCmd'")]
    [InlineData("pb.decode('stUserVerifyVerCmd', '\\32')", "cut short")]
    public void BadBodiesAreScriptErrors(string code, string expected) =>
        Assert.Contains(expected, Assert.Throws<LuaException>(() => Do("local pb = require('pb') " + code)).Message);

    /// <summary>Servers put a time or a zone into the upper bits of an id.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(123456789012345)]
    [InlineData(1700000000000001)]
    [InlineData(9007199254740992)]
    [InlineData(9007199254740993)]
    [InlineData(1234567890123456789)]
    [InlineData(long.MaxValue)]
    public void AnIdIsTheSameWhicheverWayItComes(long id)
    {
        // take sends an id through a message's text field, a preference and tostring, and keeps
        // the three texts beside the id itself. A double holds whole numbers exactly up to
        // 9007199254740992, so 9007199254740993 shows whether a way rounds.
        Do(
            """
            local pb = require('pb')
            ids, texts = {}, {}
            function take(way, id)
              local body = pb.encode('stChannelChatUserCmd', { pstrChat = id })
              LuaUtil.SetString('id', id)
              ids[way] = id
              texts[way] = table.concat({ tostring(id), pb.decode('stChannelChatUserCmd', body).pstrChat, LuaUtil.GetString('id') }, ' ')
            end
            LuaMessenger.AddListener('id', function(id) take('event', id) end)
            """
        );
        Messenger.Broadcast("id", (ulong)id);
        // The chunk brings the id in by five more ways and compares each with the one from text:
        // as a table key, by equality, by difference and in its three texts. The way through bytes
        // writes the lower 32 bits first: 9007199254740993 gives 1, then 2097152. A way that
        // differs is named in the result, so an empty text means agreement.
        Assert.Equal(
            "",
            Do(
                $$"""
                local pb, sqlite, bytes = require('pb'), require('lsqlite3'), ByteArray.New(false)
                local text = '{{id}}'
                take('text', LuaUtil.Long(text))
                take('message', pb.decode('stPeakBattleRecord', pb.encode('stPeakBattleRecord', { videoid = text })).videoid)
                for row in sqlite.open_memory():nrows('select {{id}} as id') do take('database', row.id) end
                bytes:write({{id & uint.MaxValue}}) bytes:write({{id >> 32}})
                take('bytes', bytes:readUnsignedLong())
                take('product', ids.text * 1)
                local found, wrong = { [ids.text] = true }, ''
                for way, id in pairs(ids) do
                  if not found[id] or id ~= ids.text or id - ids.text ~= 0 or texts[way] ~= text .. ' ' .. text .. ' ' .. text then
                    wrong = wrong .. way .. ': ' .. texts[way] .. ' '
                  end
                end
                return wrong
                """
            )
        );
    }

    [Fact]
    public void DatabasesOpenStepAndClose()
    {
        Do($"sqlite = require('lsqlite3') db = sqlite.open('{Folder}/new.db')");
        // 101 says that the insert is done and has no row to give. reset must come before the
        // second bind_values, as SQLite refuses new values on a statement that was stepped and not
        // reset. The second id goes in as text, and the integer column makes it a number.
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
        // Each row is a table of its own, keyed by column name, so rows can be kept after the
        // loop; a null column is absent from it.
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
        // When the urows loop ends, the statement can run again with its parameter still bound:
        // step finds the row once more and answers 100. Parameters count from 1, the columns of
        // get_value from 0.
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
        // A wide row needs room for all its values at once, even where the loop takes only four: d
        // = 4 gives 4 * 60 + 10 = 250. Nine rounds show that repeating it does no harm, and sub(2)
        // cuts the c off c250.
        Assert.Equal( // the widest game tables have some 250 columns
            "250 250 250 250 250",
            Do(
                """
                local columns = {}
                for i = 1, 250 do columns[i] = i .. " as c" .. i end
                local s = db:prepare("select " .. table.concat(columns, ","))
                s:step()
                local last = select(250, s:get_uvalues())
                local width
                for i = 1, 9 do
                  for a, b, c, d in s:urows() do width = d * 60 + 10 end
                end
                return last, width, select("#", s:get_utypes()), select("#", s:get_unames()), (select(250, s:get_unames()):sub(2))
                """
            )
        );
        // The callback runs for the rows of both statements, so seen has two entries, and the
        // single run of once makes 3. Returning 0 goes on; returning 1 stops the query with code
        // 4. The insert is the table's third row, hence rowid 3.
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
        // Names can be read before the first step, values only after it. The extra brackets cut
        // several results down to the first.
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
        // prepare reports a faulty query by nil and a code and leaves the text to errmsg; rows,
        // used as a loop's iterator, raises an error instead.
        Assert.Equal("nil 1 no such table: nowhere", Do("local s, code = db:prepare('select 1 from nowhere') return s, code, db:errmsg()"));
        Assert.Contains("no such table", Assert.Throws<LuaException>(() => Do("for r in db:rows('select * from nowhere') do end")).Message);
        Assert.Equal("0 false", Do("return db:close(), db:isopen()"));
        Assert.Contains("closed", Assert.Throws<LuaException>(() => Do("db:exec('select 1')")).Message);
        // 14 says that the file could not be opened; open returns it beside nil and raises no
        // error.
        Assert.Equal("nil 14", Do("local d, code = sqlite.open('/no/such/folder/x.db') return d, code"));
    }

    /// <summary>
    /// A * in an expected text stands for any characters. An aggregate over no rows still ends
    /// once, with an empty text and count 0. 18, 23 and 9 are SQLite's codes for insert, update and
    /// delete. A commit hook that returns true turns the commit into a rollback: exec gives 19, the
    /// three rows stay and undone is 1. A progress handler that returns 1 breaks the query off with
    /// 9, and a step count of 0 takes the handler away.
    /// </summary>
    [Theory]
    // an SQL function gets its arguments, and its data if there is any
    [InlineData(
        "db:create_function('plus', 2, function(c, a, b) c:result(a + b) end) return first(\"select plus(id, 0.5) from t\")",
        "1.5"
    )]
    [InlineData("db:create_function('big', 0, function(c) c:result(1e20) end) return first('select big()')", "1E+20")]
    [InlineData(
        "db:create_function('greet', -1, function(c, ...) c:result(c:user_data().word .. select('#', ...) .. (...)) end, { word = '你好' }) return first(\"select greet(name, null) from t\")",
        "你好2c"
    )]
    [InlineData(
        "db:create_function('none', 0, function(c) kept = c end) return first('select none() is null'), pcall(kept.result, kept, 1)",
        "1 false *has ended*"
    )]
    // one that fails, or says so, fails the statement, and the next one runs
    [InlineData(
        "db:create_function('bad', 0, function() error 'from the script' end) return db:exec('select bad()'), db:errmsg(), first('select 7')",
        "1 *from the script* 7"
    )]
    [InlineData(
        "db:create_function('no', 1, function(c) c:result_error('not today') end) return db:exec('select no(1)'), db:errmsg()",
        "1 not today"
    )]
    // an aggregate keeps its data for each group
    [InlineData(
        """
            db:create_aggregate('list', 1, function(c, name)
              local names = c:get_aggregate_data() or {}
              names[#names + 1] = name
              c:set_aggregate_data(names)
            end, function(c) c:result(table.concat(c:get_aggregate_data() or {}, '+') .. c:aggregate_count()) end)
            return first('select list(name) from t where id > 1'), first('select list(name) from t where id = 1'), first('select list(name) from t where id = 9')
            """,
        "b+a2 c1 0"
    )]
    [InlineData(
        "db:create_collation('back', function(a, b) return a < b and 1 or a > b and -1 or 0 end) return first('select name from t order by name collate back')",
        "c"
    )]
    [InlineData(
        """
            local seen = {}
            db:update_hook(function(data, kind, schema, name, row) seen[#seen + 1] = table.concat({ data, kind, schema, name, row }, ',') end, 'x')
            db:exec("insert into t values(4, 'd'); update t set name = 'e' where id = 4; delete from t where id = 4")
            db:update_hook(nil)
            db:exec("delete from t")
            return unpack(seen)
            """,
        "x,18,main,t,4 x,23,main,t,4 x,9,main,t,4"
    )]
    [InlineData(
        """
            local undone = 0
            db:rollback_hook(function() undone = undone + 1 end)
            db:commit_hook(function() return true end)
            local refused = db:exec("delete from t")
            db:commit_hook(function() end)
            return refused, first("select count(*) from t"), undone, db:exec("delete from t"), first("select count(*) from t")
            """,
        "19 3 1 0 0"
    )]
    [InlineData(
        """
            local long = "with recursive n(i) as (select 1 union all select i + 1 from n where i < 100000) select max(i) from n"
            db:progress_handler(1000, function(data) return data end, 1)
            local stopped = db:exec(long)
            db:progress_handler(0, nil)
            return stopped, db:exec(long)
            """,
        "9 0"
    )]
    [InlineData(
        "local text db:trace(function(data, statement) text = data .. statement end, '> ') db:exec('select 5') return text",
        "> select 5"
    )]
    public void Databases_call_functions_of_scripts(string code, string expected)
    {
        // db and first are globals so that the case's chunk can use them. first leaves its loop
        // after one row, so its query is not run to the end.
        Do(
            """
            db = require('lsqlite3').open_memory()
            db:exec("create table t(id integer primary key, name text); insert into t values(1, 'c'), (2, 'b'), (3, 'a')")
            function first(query) for value in db:urows(query) do return value end end
            """
        );
        // Escape turns * into an escaped star, which Replace makes a wildcard. Line breaks become
        // spaces beforehand, as the dot does not match them.
        Assert.Matches("^" + Regex.Escape(expected).Replace("\\*", ".*") + "$", Do(code).ReplaceLineEndings(" "));
        // 0 means that neither an unfinished query nor a registered function or hook keeps the
        // database from closing.
        Assert.Equal("0", Do("return db:close()"));
    }

    /// <summary>SQLite itself would go on calling what is gone, and end the program.</summary>
    [Fact]
    public void A_running_SQL_function_may_replace_itself_and_cannot_close_its_database()
    {
        // 5 is SQLite's code for busy: closing from inside the running query is refused. The first
        // row still gets 1 from the call that replaced its own function, the other two get 9 from
        // the new one, and after the loop close gives 0.
        Assert.Equal(
            "5 1 9 9 0",
            Do(
                """
                local db, closed, seen = require('lsqlite3').open_memory(), nil, {}
                db:exec("create table t(id integer); insert into t values(1), (2), (3)")
                db:create_function('f', 0, function(c)
                  closed = db:close()
                  db:create_function('f', 0, function(c) c:result(9) end)
                  c:result(1)
                end)
                for value in db:urows('select f() from t') do seen[#seen + 1] = value end
                return closed, seen[1], seen[2], seen[3], db:close()
                """
            )
        );
    }

    /// <summary>A hook has nobody to tell of its failure: it costs one line, and the statement goes on.</summary>
    [Fact]
    public void A_failing_hook_costs_one_line()
    {
        ExpectError("from the hook");
        // exec gives 0 and one row counts as changed, so the insert stands although its hook
        // failed.
        Assert.Equal(
            "0 1",
            Do(
                """
                local db = require('lsqlite3').open_memory()
                db:update_hook(function() error 'from the hook' end)
                return db:exec("create table t(id integer); insert into t values(1)"), db:changes()
                """
            )
        );
        Assert.Single(Errors);
    }
}

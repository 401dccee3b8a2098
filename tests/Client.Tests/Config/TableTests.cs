/*
 * Covers the way of configuration data from CSV sources through the built SQLite file to typed
 * rows, and the helpers that read single values. Build writes the sources into the test folder,
 * makes the database and opens it in the shared ConfigAsset instance, which the lookups then use.
 * Two tests make their database by hand instead, to get columns or values that the builder would
 * not give. The last tests take the conversion of values and the faults of sources by themselves.
 */
using System.Reflection;
using ContentBuilder;
using kq.cfgutil;
using kq.config;
using SQLiteWrapper;
using Xunit;
using static SQLiteWrapper.SQLiteBase;

public class TableTests : CommonTest
{
    ConfigAsset Build(params (string Table, string Csv)[] files)
    {
        foreach (var (table, csv) in files)
            File.WriteAllText($"{Folder}/{table}.csv", csv);
        Tables.Build(Folder, Folder + "/data.db");
        ConfigAsset.Instance.Open(Folder + "/data.db");
        return ConfigAsset.Instance;
    }

    /// <summary>
    /// Goes through the catalogue by reflection, so a table or column added there is checked
    /// without a change here, except for the totals at the end.
    /// </summary>
    [Fact]
    public void Every_row_class_reads_every_column_of_its_table()
    {
        var catalogue = Tables.Catalogue();
        // each column has its own value: its place in the table
        var assets = Build([
            .. catalogue.Select(table =>
                (
                    table.Name,
                    string.Join(',', table.Columns.Select(c => c.Name)) + "\n" + string.Join(',', table.Columns.Select((_, i) => i + 1))
                )
            ),
        ]);

        foreach (var table in catalogue)
        {
            var type = typeof(ConfigAsset).Assembly.GetType(table.Namespace == "" ? table.Name : table.Namespace + "." + table.Name)!;
            object row = (
                (IEnumerable<object>)typeof(ConfigAsset).GetMethod("GetAll")!.MakeGenericMethod(type).Invoke(assets, null)!
            ).Single();
            for (int i = 0; i < table.Columns.Count; i++)
            {
                var column = table.Columns[i];
                // Columns of a family share one dictionary property, named after the family, and
                // are found in it by their key.
                object? value = type.GetProperty(column.Family == null ? column.Name : column.Family + "Dict")!.GetValue(row);
                if (column.Family != null)
                    value = ((System.Collections.IDictionary)value!)[column.Key];
                // A list column holding a single number gives an array of one element.
                if (value is Array list)
                    value = list.GetValue(0);
                Assert.Equal(i + 1 + "", Convert.ToString(value));
            }
        }
        // Fixed totals keep the loops from passing on an empty or shortened catalogue. They must
        // be changed together with the tables.
        Assert.Equal((34, 812), (catalogue.Count, catalogue.Sum(t => t.Columns.Count)));
    }

    [Fact]
    public void Rows_are_found_by_their_key_columns()
    {
        ExpectError("get msg error:");
        // The first source quotes a cell because of its comma and doubles the quotes inside it. A
        // header such as scale:float carries the column's type behind the colon.
        var assets = Build(
            ("WordIdConfig", "id,msg\n1,\"a, \"\"b\"\" {0}\"\n2,{1}"),
            ("GeneralModelConfig", "model,scale:float\nit's,2"),
            ("SoldierlvlConfig", "id,lvl,model\n1,1,a\n1,2,b"),
            ("FightFontImageConfig", "id,imageType,sign\n1,7,+\n2,7,-\n3,8,+")
        );

        Assert.Equal("a, \"b\" {0}", assets.GetById<WordIdConfig>(1)!.msg);
        Assert.Equal("1", assets.GetById<WordIdConfig>("1")!.id + "");
        Assert.Null(assets.GetById<WordIdConfig>(3));
        // A quote in a key is part of the value. The next key would match every row if it were
        // pasted into the query text, yet it finds none.
        Assert.NotNull(assets.GetById<GeneralModelConfig>("it's"));
        Assert.Null(assets.GetById<GeneralModelConfig>("x' or '1'='1"));
        Assert.Equal("b", assets.GetById<SoldierlvlConfig>(1, 2)!.model);
        Assert.Equal([1, 2], assets.getByField<FightFontImageConfig>("imageType", 7).Select(row => row.id));
        Assert.Equal([1, 3], assets.getByField<FightFontImageConfig>("sign", "+").Select(row => row.id));
        // Asking with two ids throws for a table that has one key column, instead of ignoring the
        // second id.
        Assert.Equal(
            "no second id in SpecialResourceOffsetConfig",
            Assert.Throws<Exception>(() => assets.GetById<SpecialResourceOffsetConfig>(1, 2)).Message
        );

        Assert.Equal("a, \"b\" 5", StringUtil.GetMsg(1, [5]));
        // The text wants argument {1}, but only {0} is given, so it comes back unformatted. The
        // absent text 3 gives an empty string. Both calls together log one error.
        Assert.Equal("{1}", StringUtil.GetMsg(2, [5]));
        Assert.Equal("", StringUtil.GetMsg(3));
        Assert.StartsWith("get msg error:", Assert.Single(ErrorTexts));
    }

    [Fact]
    public void Rows_of_cachable_tables_are_read_once_and_whole_tables_while_asked_in_a_row()
    {
        var assets = Build(("SkillConfig", "id,mec1\n1,\n2,1|2"), ("EffectConfig", "id\nfx"), ("MapConfig", "id\n1"));
        // Without permission to cache, each lookup builds a new row object.
        Assert.NotSame(assets.GetById<SkillConfig>(1), assets.GetById<SkillConfig>(1));
        assets.SetCachableCfg(["SkillConfig", "EffectConfig"]);
        var skill = assets.GetById<SkillConfig>(1);
        Assert.Same(skill, assets.GetById<SkillConfig>(1));
        // Rows are remembered under the id as it was passed, so the number 1 and the text "1" lead
        // to two objects for one row.
        Assert.NotSame(skill, assets.GetById<SkillConfig>("1"));
        Assert.Same(assets.GetById<EffectConfig>("fx"), assets.GetById<EffectConfig>("fx"));
        Assert.NotSame(assets.GetById<MapConfig>(1), assets.GetById<MapConfig>(1));

        var all = assets.GetAll<SkillConfig>();
        Assert.Same(all, assets.GetAll<SkillConfig>());
        // Only the table asked for last is remembered as a whole, so reading another one in
        // between makes the next call build a new list, even for a cachable table.
        assets.GetAll<MapConfig>();
        Assert.NotSame(all, assets.GetAll<SkillConfig>());

        assets.Open("elsewhere");
        assets.Dispose();
        // After Dispose the lookups do not throw: a single row is null and a whole table is an
        // empty list.
        Assert.False(ConfigAsset.Instance.ready);
        Assert.Null(ConfigAsset.Instance.GetById<SkillConfig>(1));
        Assert.Empty(ConfigAsset.Instance.GetAll<SkillConfig>());
    }

    [Fact]
    public void Numbered_columns_that_a_table_lacks_have_neutral_answers()
    {
        var db = new SQLiteBase(Folder + "/old.db", false);
        db.ExecuteNonQuery(
            "create table SkillConfig (ID integer, mec1 text, mec6 text, cd real); insert into SkillConfig values (5, '', '1', 7.0)"
        );
        db.CloseDatabase();
        ConfigAsset.Instance.Open(Folder + "/old.db");
        var skill = ConfigAsset.Instance.GetAll<SkillConfig>().Single();
        // Column names are matched by case, so ID does not fill id, which keeps 0. The real value
        // 7.0 is whole and becomes the integer 7.
        Assert.Equal((0, 7), (skill.id, skill.cd));
        // An empty cell gives an empty list and an absent column gives null. Number 6 is in the
        // table, yet the row class answers null for it.
        Assert.Empty(skill.mec(1)!);
        Assert.Null(skill.mec(2));
        Assert.Null(skill.mec(6));
        Assert.Equal((0, 0f, ""), (new BuffEffectConfig().fightId(1), new MapConfig().pos(4), new SoldierbaseConfig().style(9)));
    }

    [Fact]
    public void Constants_are_read_as_numbers_and_lists()
    {
        Build(("ConstantsConfig", "id,val\n1,10|20|30\n2,10\n3,0.5"));
        Assert.Equal(
            [20, 0, 0],
            [
                ConstantsConfigUtil.GetIntValByIndex(1, 1),
                ConstantsConfigUtil.GetIntValByIndex(1, 3),
                ConstantsConfigUtil.GetIntValByIndex(1, -1),
            ]
        );
        // Constant 2 holds a single number without a bar and is no list: even index 0 gives 0,
        // while GetIntVal reads 10. An absent constant is 0, as is an index outside the list.
        Assert.Equal(
            [0, 10, 0],
            [ConstantsConfigUtil.GetIntValByIndex(2, 0), ConstantsConfigUtil.GetIntVal(2), ConstantsConfigUtil.GetIntVal(9)]
        );
        Assert.Equal(0.5f, ConstantsConfigUtil.GetFloatVal(3));
    }

    [Fact]
    public void The_database_reports_values_and_failures()
    {
        Assert.Equal(
            $"Error with opening database {Folder}/none!",
            Assert.Throws<Exception>(() => new SQLiteBase(Folder + "/none", true)).Message
        );
        var db = new SQLiteBase(Folder + "/new", false);
        // 4294967297 is 2 to the power of 32 plus 1, so its low 32 bits are 1. The blob holds a
        // zero byte after the a, where the text ends.
        db.ExecuteNonQuery("create table t (a, b, c, d, e); insert into t values (4294967297, 0.5, '字', x'610062', null)");

        var read = new List<string>();
        // Only the first statement is run: the second Step returns false and never reaches the row
        // of select 1.
        using (var rows = db.ExecuteQuery("select * from t; select 1"))
        {
            Assert.True(rows.Step());
            rows.ReadRow((name, val, type) => read.Add($"{name} {type} {val.Text}"));
            Assert.False(rows.Step());
        }
        Assert.Equal(["a INT 1", "b FLOAT 0.5", "c TEXT 字", "d TEXT a", "e TEXT "], read);
        Assert.Equal(
            "Error with executing  query: \"select * from x\"!\nno such table: x",
            Assert.Throws<Exception>(() => db.ExecuteQuery("select * from x")).Message
        );
        Assert.StartsWith(
            "Error with executing non-query: \"nonsense\"!\n",
            Assert.Throws<Exception>(() => db.ExecuteNonQuery("nonsense")).Message
        );
        db.CloseDatabase();
        // Closing twice is allowed.
        db.CloseDatabase();
    }

    [Fact]
    public void A_whole_table_that_breaks_off_is_reported_and_not_remembered()
    {
        ExpectError("reading tables failed:");
        // 500 rows of 200 characters fill many database pages, so that the damage below hits rows
        // in the middle of the read and not the head of the file.
        var assets = Build(
            ("HeroConfig", "id,name\n" + string.Concat(Enumerable.Range(1, 500).Select(i => $"{i},{new string('x', 200)}\n")))
        );
        Assert.NotNull(assets.GetById<HeroConfig>(1));
        using (var file = File.OpenWrite(Folder + "/data.db"))
        {
            file.Position = file.Length / 2;
            // Zeros over the second half break the pages there, while the first half stays
            // readable.
            file.Write(new byte[file.Length / 2]);
        }
        // The rows read before the break are returned, not thrown away, but the list is not kept,
        // so the next call reads again.
        var part = assets.GetAll<HeroConfig>();
        Assert.InRange(part.Count, 0, 499);
        Assert.StartsWith("reading tables failed: ", Assert.Single(ErrorTexts));
        Assert.NotSame(part, assets.GetAll<HeroConfig>());
    }

    /// <summary>
    /// Text that is no number, or too large for the type, becomes 0: 300 is 0 as a byte but fits a
    /// short. Spaces around a number are accepted. Empty parts of a list count as 0, but an empty
    /// text is an empty number list, while as a string list it has one empty entry.
    /// </summary>
    [Theory]
    [InlineData("12a", 0, 0, 0, "0")]
    [InlineData(" 42 ", 42, 42, 42, "42")]
    [InlineData("300", 300, 0, 300, "300")]
    [InlineData("-1,5", 0, 0, 0, "0")]
    [InlineData("1||x|", 0, 0, 0, "1 0 0 0")]
    [InlineData("", 0, 0, 0, "")]
    public void Texts_become_numbers_where_they_are_numbers(string text, int number, byte small, short medium, string list)
    {
        var val = new SQLiteVal(text);
        Assert.Equal(number, SqlUtil.SafeGetInt(val, SQLiteDataTypes.TEXT));
        Assert.Equal(small, SqlUtil.SafeGetByte(val, SQLiteDataTypes.TEXT));
        Assert.Equal(medium, SqlUtil.SafeGetShort(val, SQLiteDataTypes.TEXT));
        Assert.Equal(list, string.Join(' ', SqlUtil.SafeGetIntArr(val, SQLiteDataTypes.TEXT)));
        Assert.Equal(text.Split('|'), SqlUtil.SafeGetStringArr(val, SQLiteDataTypes.TEXT));
    }

    [Fact]
    public void Stored_numbers_keep_their_low_bits_or_must_be_whole()
    {
        // Unlike text, a stored integer is cut to its low bits: 300 less 256 is 44, and 65535 has
        // all 16 bits set, which is -1 as a short.
        Assert.Equal(44, SqlUtil.SafeGetByte(new(300), SQLiteDataTypes.INT));
        Assert.Equal(-1, SqlUtil.SafeGetShort(new(65535), SQLiteDataTypes.INT));
        Assert.Equal((3, 0), (SqlUtil.SafeGetInt(new(3.0), SQLiteDataTypes.FLOAT), SqlUtil.SafeGetInt(new(2.5), SQLiteDataTypes.FLOAT)));
        Assert.Equal(
            ["7", "2.5", "1E+15", "1E-05"],
            ((double[])[7, 2.5, 1e15, 0.00001]).Select(d => SqlUtil.SafeGetStr(new(d), SQLiteDataTypes.FLOAT))
        );
    }

    /// <summary>
    /// Rows are counted with the header, so the first data row is row 2. Each fault stops the build
    /// before the database is opened.
    /// </summary>
    [Theory]
    [InlineData("id,nothing\n1,2", "nothing")]
    [InlineData("id,msg\nx,a", "row 2, id: \"x\" is no number")]
    [InlineData("id,msg\n1", "1 cells for 2 columns")]
    [InlineData("id,msg\n1,\"a", "quote")]
    public void Faults_of_table_sources_are_named(string csv, string fault)
    {
        Assert.Contains(fault, Assert.Throws<SourceException>(() => Build(("WordIdConfig", csv))).Message);
    }
}

using SQLitePCL;
using static Scripting.Lua;

/// <summary>
/// The script module "lsqlite3": databases over the client's own SQLite. A file inside the package ("jar://name") opens read-only.
/// </summary>
static unsafe class SqliteModule
{
    const int MostValues = 12; // the most columns that a row may return as single values: the native stack has room for no more

    public static void Open(LuaHost host, string name)
    {
        Batteries_V2.Init();
        host.Register(typeof(SqliteModule), name, &Find);
        host.Register(typeof(Database), name + ".Database", &Database.Find);
        host.Register(typeof(Statement), name + ".Statement", &Statement.Find);
        host.Register(typeof(Rows), name + ".Rows", &Rows.Find);
        host.OfferModule(name, name);
    }

    static Member Find(string name, bool isStatic) =>
        name switch
        {
            "open" => new(MemberKind.Many, &OpenFile),
            "OK" => new(MemberKind.Constant, &Ok),
            "ROW" => new(MemberKind.Constant, &Row),
            "DONE" => new(MemberKind.Constant, &Done),
            "OPEN_READONLY" => new(MemberKind.Constant, &OpenReadOnly),
            "OPEN_READWRITE" => new(MemberKind.Constant, &OpenReadWrite),
            "OPEN_CREATE" => new(MemberKind.Constant, &OpenCreate),
            _ => default,
        };

    static int Ok(nint L) => Answer(L, raw.SQLITE_OK);

    static int Row(nint L) => Answer(L, raw.SQLITE_ROW);

    static int Done(nint L) => Answer(L, raw.SQLITE_DONE);

    static int OpenReadOnly(nint L) => Answer(L, raw.SQLITE_OPEN_READONLY);

    static int OpenReadWrite(nint L) => Answer(L, raw.SQLITE_OPEN_READWRITE);

    static int OpenCreate(nint L) => Answer(L, raw.SQLITE_OPEN_CREATE);

    static int Answer(nint L, int code)
    {
        lua_pushnumber(L, code);
        return 1;
    }

    /// <summary>open(file, [flags]) -> database, or nil, code and message.</summary>
    static int OpenFile(nint L)
    {
        string file = Arg.To<string>(L, 1);
        int flags = Arg.Or(L, 2, raw.SQLITE_OPEN_READWRITE | raw.SQLITE_OPEN_CREATE);
        if (file.StartsWith("jar://"))
        {
            file = Folders.Inside(Folders.Streaming, file[6..]) ?? "";
            flags = raw.SQLITE_OPEN_READONLY;
        }
        int code = raw.sqlite3_open_v2(file, out var handle, flags, null);
        if (code == raw.SQLITE_OK)
        {
            Arg.Push(L, new Database(handle));
            return 1;
        }
        string message = raw.sqlite3_errmsg(handle).utf8_to_string();
        raw.sqlite3_close(handle);
        lua_pushnil(L);
        lua_pushnumber(L, code);
        PushText(L, message);
        return 3;
    }

    sealed class Database(sqlite3 handle)
    {
        public sqlite3? handle = handle;

        public static Member Find(string name, bool isStatic) =>
            name switch
            {
                "isopen" => new(MemberKind.One, &IsOpen),
                "close" => new(MemberKind.One, &Close),
                "exec" => new(MemberKind.One, &Exec),
                "errcode" => new(MemberKind.One, &ErrorCode),
                "errmsg" => new(MemberKind.One, &ErrorText),
                "prepare" => new(MemberKind.Many, &Prepare),
                "rows" => new(MemberKind.One, &ListRows),
                "nrows" => new(MemberKind.One, &NamedRows),
                "urows" => new(MemberKind.One, &ValueRows),
                _ => default,
            };

        public static sqlite3 Self(nint L) => Arg.Self<Database>(L).handle ?? throw new InvalidOperationException("the database is closed");

        static int IsOpen(nint L)
        {
            Arg.Push(L, Arg.Self<Database>(L).handle != null);
            return 1;
        }

        static int Close(nint L)
        {
            var database = Arg.Self<Database>(L);
            int code = database.handle is { } open ? raw.sqlite3_close_v2(open) : raw.SQLITE_OK;
            database.handle = null;
            return Answer(L, code);
        }

        static int Exec(nint L) => Answer(L, raw.sqlite3_exec(Self(L), Arg.To<string>(L, 2)));

        static int ErrorCode(nint L) => Answer(L, raw.sqlite3_errcode(Self(L)));

        static int ErrorText(nint L)
        {
            PushText(L, raw.sqlite3_errmsg(Self(L)).utf8_to_string());
            return 1;
        }

        static int Prepare(nint L)
        {
            int code = raw.sqlite3_prepare_v2(Self(L), Arg.To<string>(L, 2), out var handle);
            if (code == raw.SQLITE_OK)
            {
                Arg.Push(L, new Statement(handle));
                return 1;
            }
            lua_pushnil(L);
            lua_pushnumber(L, code);
            return 2;
        }

        static int ListRows(nint L) => Walk(L, RowKind.List);

        static int NamedRows(nint L) => Walk(L, RowKind.Named);

        static int ValueRows(nint L) => Walk(L, RowKind.Values);

        static int Walk(nint L, RowKind kind)
        {
            var database = Self(L);
            if (raw.sqlite3_prepare_v2(database, Arg.To<string>(L, 2), out var handle) != raw.SQLITE_OK)
                throw new InvalidOperationException(raw.sqlite3_errmsg(database).utf8_to_string());
            Arg.Push(L, new Rows(new Statement(handle), kind, true));
            return 1;
        }
    }

    /// <summary>A prepared statement. Columns count from 0, parameters from 1, as in SQLite itself.</summary>
    sealed class Statement(sqlite3_stmt handle)
    {
        public sqlite3_stmt? handle = handle;
        int[]? keys;

        public static Member Find(string name, bool isStatic) =>
            name switch
            {
                "bind" => new(MemberKind.One, &Bind),
                "bind_values" => new(MemberKind.One, &BindValues),
                "step" => new(MemberKind.One, &Step),
                "reset" => new(MemberKind.One, &Reset),
                "finalize" => new(MemberKind.One, &End),
                "columns" => new(MemberKind.One, &Columns),
                "get_name" => new(MemberKind.One, &GetName),
                "get_value" => new(MemberKind.One, &GetValue),
                "get_values" => new(MemberKind.One, &GetValues),
                "get_named_values" => new(MemberKind.One, &GetNamedValues),
                "rows" => new(MemberKind.One, &ListRows),
                "nrows" => new(MemberKind.One, &NamedRows),
                "urows" => new(MemberKind.One, &ValueRows),
                _ => default,
            };

        public sqlite3_stmt Open => handle ?? throw new InvalidOperationException("the statement is finalized");

        static sqlite3_stmt Self(nint L) => Arg.Self<Statement>(L).Open;

        public int Finish()
        {
            int code = handle == null ? raw.SQLITE_OK : raw.sqlite3_finalize(handle);
            handle = null;
            return code;
        }

        static int Bind(nint L) => Answer(L, Bind(L, Self(L), Arg.To<int>(L, 2), 3));

        static int BindValues(nint L)
        {
            var statement = Self(L);
            int code = raw.SQLITE_OK;
            for (int i = 2; i <= lua_gettop(L) && code == raw.SQLITE_OK; i++)
                code = Bind(L, statement, i - 1, i);
            return Answer(L, code);
        }

        static int Bind(nint L, sqlite3_stmt statement, int parameter, int i) =>
            lua_type(L, i) switch
            {
                <= TNil => raw.sqlite3_bind_null(statement, parameter),
                TString => raw.sqlite3_bind_text(statement, parameter, Bytes(L, i)),
                TBool => raw.sqlite3_bind_int(statement, parameter, lua_toboolean(L, i)),
                TNumber when lua_tonumber(L, i) is var d && d != Math.Floor(d) => raw.sqlite3_bind_double(statement, parameter, d),
                _ => raw.sqlite3_bind_int64(statement, parameter, Arg.To<long>(L, i)),
            };

        static int Step(nint L) => Answer(L, raw.sqlite3_step(Self(L)));

        static int Reset(nint L) => Answer(L, raw.sqlite3_reset(Self(L)));

        static int End(nint L) => Answer(L, Arg.Self<Statement>(L).Finish());

        static int Columns(nint L) => Answer(L, raw.sqlite3_column_count(Self(L)));

        static int GetName(nint L)
        {
            PushText(L, raw.sqlite3_column_name(Self(L), Arg.To<int>(L, 2)).utf8_to_string() ?? "");
            return 1;
        }

        static int GetValue(nint L)
        {
            PushColumn(L, Self(L), Arg.To<int>(L, 2));
            return 1;
        }

        static int GetValues(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.List);

        static int GetNamedValues(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.Named);

        static int ListRows(nint L) => Walk(L, RowKind.List);

        static int NamedRows(nint L) => Walk(L, RowKind.Named);

        static int ValueRows(nint L) => Walk(L, RowKind.Values);

        static int Walk(nint L, RowKind kind)
        {
            Arg.Push(L, new Rows(Arg.Self<Statement>(L), kind, false));
            return 1;
        }

        /// <summary>Pushes the current row; returns the number of script values pushed.</summary>
        public int PushRow(nint L, RowKind kind)
        {
            var statement = Open;
            int count = raw.sqlite3_column_count(statement);
            if (kind == RowKind.Values)
            {
                if (count > MostValues)
                    throw new InvalidOperationException($"{count} columns are too many for single values: use rows or nrows");
                for (int i = 0; i < count; i++)
                    PushColumn(L, statement, i);
                return count;
            }
            bool named = kind == RowKind.Named;
            if (named)
                keys ??= Enumerable
                    .Range(0, count)
                    .Select(i => LuaHost.Current!.KeySlot(raw.sqlite3_column_name(statement, i).utf8_to_string()))
                    .ToArray();
            lua_createtable(L, named ? 0 : count, named ? count : 0);
            int row = lua_gettop(L);
            for (int i = 0; i < count; i++)
            {
                if (named)
                    lua_rawgeti(L, Registry, keys![i]);
                PushColumn(L, statement, i);
                if (named)
                    lua_rawset(L, row);
                else
                    lua_rawseti(L, row, i + 1);
            }
            return 1;
        }

        static void PushColumn(nint L, sqlite3_stmt statement, int i)
        {
            switch (raw.sqlite3_column_type(statement, i))
            {
                case raw.SQLITE_INTEGER:
                    Arg.Push(L, raw.sqlite3_column_int64(statement, i));
                    break;
                case raw.SQLITE_FLOAT:
                    lua_pushnumber(L, raw.sqlite3_column_double(statement, i));
                    break;
                case raw.SQLITE_TEXT or raw.SQLITE_BLOB:
                    PushBytes(L, raw.sqlite3_column_blob(statement, i));
                    break;
                default:
                    lua_pushnil(L);
                    break;
            }
        }
    }

    enum RowKind
    {
        List,
        Named,
        Values,
    }

    /// <summary>The iterator that a script's <c>for</c> calls until the rows end.</summary>
    sealed class Rows(Statement statement, RowKind kind, bool own)
    {
        public static Member Find(string name, bool isStatic) => name == "Invoke" ? new(MemberKind.Many, &Next) : default;

        static int Next(nint L) => Arg.Self<Rows>(L).Advance(L);

        int Advance(nint L)
        {
            int code = raw.sqlite3_step(statement.Open);
            if (code == raw.SQLITE_ROW)
                return statement.PushRow(L, kind);
            string? failure = code == raw.SQLITE_DONE ? null : raw.sqlite3_errstr(code).utf8_to_string();
            if (own)
                statement.Finish();
            else
                raw.sqlite3_reset(statement.Open);
            if (failure != null)
                throw new InvalidOperationException(failure);
            lua_pushnil(L);
            return 1;
        }
    }
}

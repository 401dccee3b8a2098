/*
 * Gives scripts a module for opening SQLite databases, running statements and reading rows. Open
 * registers the types with the host, and each type's Find maps a script's member name to a static
 * handler. A handler reads its arguments by stack position, where 1 is the object itself for an
 * instance member, pushes its results and returns how many it pushed. A Database makes Statements,
 * and Rows walks a Statement step by step for a loop. Statements share their Database's running
 * count and hasLostFunctions flag, by which closing and stepping keep out of each other's way.
 * Using a closed database or a finalized statement mostly throws, while SQLite's own failures
 * mostly come back as codes.
 */
using SQLitePCL;
using static Scripting.Lua;

/// <summary>
/// The script module "lsqlite3": databases over the client's own SQLite. A file inside the package ("jar://name") opens read-only.
/// </summary>
static unsafe partial class SqliteModule
{
    /// <summary>The result codes, column types and flags of SQLite, by the names that scripts use.</summary>
    const string Constants = """
        OK = 0, ERROR = 1, INTERNAL = 2, PERM = 3, ABORT = 4, BUSY = 5, LOCKED = 6, NOMEM = 7, READONLY = 8, INTERRUPT = 9, IOERR = 10,
        CORRUPT = 11, NOTFOUND = 12, FULL = 13, CANTOPEN = 14, PROTOCOL = 15, EMPTY = 16, SCHEMA = 17, TOOBIG = 18, CONSTRAINT = 19,
        MISMATCH = 20, MISUSE = 21, NOLFS = 22, FORMAT = 24, RANGE = 25, NOTADB = 26, ROW = 100, DONE = 101,
        INTEGER = 1, FLOAT = 2, TEXT = 3, BLOB = 4, NULL = 5, DELETE = 9, INSERT = 18, UPDATE = 23,
        OPEN_READONLY = 1, OPEN_READWRITE = 2, OPEN_CREATE = 4, OPEN_URI = 64, OPEN_MEMORY = 128, OPEN_NOMUTEX = 32768,
        OPEN_FULLMUTEX = 65536, OPEN_SHAREDCACHE = 131072, OPEN_PRIVATECACHE = 262144,
        """;

    /// <summary>The room on the script's stack that pushing one value may take.</summary>
    const int PushingRoom = 20;

    public static void Open(LuaHost host, string name)
    {
        // SQLitePCL must have its native provider before the first raw call, so this comes ahead
        // of everything that could lead to one.
        Batteries_V2.Init();
        host.Register(typeof(SqliteModule), name, &Find);
        host.Register(typeof(Database), name + ".Database", &Database.Find);
        host.Register(typeof(Statement), name + ".Statement", &Statement.Find);
        host.Register(typeof(Rows), name + ".Rows", &Rows.Find);
        host.Register(typeof(Context), name + ".Context", &Context.Find);
        // The generated chunk uses the module's name as a Lua variable, so it runs after the
        // registration under that name. rawset writes the constants into the table itself, past
        // any metamethod.
        host.Run($"for name, value in pairs {{ {Constants} }} do rawset({name}, name, value) end");
        host.OfferModule(name, name);
    }

    /// <summary>
    /// Many marks the handlers that may push more than one value, as open does with nil, code and
    /// message; One marks those that push exactly one. A handler's kind must be changed along with
    /// its return count. An unknown name gives the default Member.
    /// </summary>
    static Member Find(string name, bool isStatic) =>
        name switch
        {
            "open" => new(MemberKind.Many, &OpenFile),
            "open_memory" => new(MemberKind.Many, &OpenMemory),
            "complete" => new(MemberKind.One, &IsComplete),
            "version" => new(MemberKind.One, &Version),
            _ => default,
        };

    /// <summary>
    /// SQLite only looks for a closing semicolon outside texts and comments and does not check the
    /// grammar: "SELECT 1" gives false, "SELECT 1;" true.
    /// </summary>
    static int IsComplete(nint L)
    {
        Arg.Push(L, raw.sqlite3_complete(Arg.To<string>(L, 1)) != 0);
        return 1;
    }

    static int Version(nint L)
    {
        PushText(L, raw.sqlite3_libversion().utf8_to_string());
        return 1;
    }

    /// <summary>
    /// Serves for result codes and for plain counts alike. The 1 it returns is the number of pushed
    /// values, not the code.
    /// </summary>
    static int Answer(nint L, int code)
    {
        lua_pushnumber(L, code);
        return 1;
    }

    /// <summary>open(file, [flags]) -> database, or nil, code and message.</summary>
    static int OpenFile(nint L)
    {
        string file = Arg.To<string>(L, 1);
        // Without flags, a file that does not exist is created: 2 | 4 = 6, read-write and create.
        int flags = Arg.Or(L, 2, raw.SQLITE_OPEN_READWRITE | raw.SQLITE_OPEN_CREATE);
        if (file.StartsWith("jar://"))
        {
            file = Folders.Inside(Folders.Streaming, file[6..]) ?? "";
            flags = raw.SQLITE_OPEN_READONLY;
        }
        return Open(L, file, flags);
    }

    /// <summary>
    /// SQLite makes a new, private database for each opening of this name, so two calls share no
    /// tables.
    /// </summary>
    static int OpenMemory(nint L) => Open(L, ":memory:", raw.SQLITE_OPEN_READWRITE | raw.SQLITE_OPEN_CREATE);

    static int Open(nint L, string file, int flags)
    {
        // SQLite usually hands out a handle even when opening fails. The handle carries the
        // message and still has to be closed, so the message is read first and the handle closed
        // after it.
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

    sealed partial class Database(sqlite3 handle)
    {
        /// <summary>
        /// Null once the database is closed; Self turns that into an error for the handlers that
        /// need an open one.
        /// </summary>
        public sqlite3? handle = handle;

        /// <summary>The number of calls into SQLite that may be calling a script's function right now.</summary>
        public int running;

        /// <summary>Whether the functions of scripts, which open statements would call, went with the closed database.</summary>
        public bool hasLostFunctions;

        /// <summary>
        /// Names not listed here go on to FindCallback, which knows the members that take script
        /// functions and gives the default for the rest.
        /// </summary>
        public static Member Find(string name, bool isStatic) =>
            name switch
            {
                "isopen" => new(MemberKind.One, &IsOpen),
                "close" => new(MemberKind.One, &Close),
                "exec" => new(MemberKind.One, &Exec),
                "errcode" or "error_code" => new(MemberKind.One, &ErrorCode),
                "errmsg" or "error_message" => new(MemberKind.One, &ErrorText),
                "last_insert_rowid" => new(MemberKind.One, &LastRow),
                "changes" => new(MemberKind.One, &Changes),
                "total_changes" => new(MemberKind.One, &AllChanges),
                "busy_timeout" => new(MemberKind.One, &SetPatience),
                "prepare" => new(MemberKind.Many, &Prepare),
                "rows" => new(MemberKind.One, &ListRows),
                "nrows" => new(MemberKind.One, &NamedRows),
                "urows" => new(MemberKind.One, &ValueRows),
                _ => FindCallback(name),
            };

        /// <summary>
        /// Handlers get the native handle through this, so that a closed database ends in a script
        /// error before SQLite is called. IsOpen and Close read the field themselves because they
        /// must also work after closing.
        /// </summary>
        public static sqlite3 Self(nint L) => Arg.Self<Database>(L).handle ?? throw new InvalidOperationException("the database is closed");

        static int IsOpen(nint L)
        {
            Arg.Push(L, Arg.Self<Database>(L).handle != null);
            return 1;
        }

        /// <summary>close() -> code. A function of a script cannot close the database that is calling it: BUSY.</summary>
        static int Close(nint L)
        {
            // The count is above 0 while a statement steps or exec runs. Closing then would
            // release the very function that is asking for it.
            var database = Arg.Self<Database>(L);
            if (database.running > 0)
                return Answer(L, raw.SQLITE_BUSY);
            // Must be read before DropCallbacks empties the callbacks. The |= matters on a second
            // close: with only a trace function, the first close sees 0 + 1 and sets the flag, the
            // second sees 0 + 0 and would clear it.
            database.hasLostFunctions |= database.CallsScripts;
            // sqlite3_close_v2 accepts a database with open statements and frees it when the last
            // of them is finalized, so those statements can still be stepped unless
            // hasLostFunctions forbids it. Closing again does nothing and answers OK.
            int code = database.handle is { } open ? raw.sqlite3_close_v2(open) : raw.SQLITE_OK;
            database.handle = null;
            database.DropCallbacks();
            return Answer(L, code);
        }

        /// <summary>exec(statements, [function, [data]]) -> code. The function gets each row and returns 0 to go on.</summary>
        static int Exec(nint L)
        {
            string statements = Arg.To<string>(L, 2);
            using var function = Arg.To<LuaFunctionRef?>(L, 3);
            // Throws for a closed database before the count is raised, so that the count needs no
            // undoing.
            var open = Self(L);
            var database = Arg.Self<Database>(L);
            database.running++;
            try
            {
                // The function gets its data, then the column count, the texts and the names. Only
                // a first result of 0 goes on to the next row: a function that returns nothing
                // stops the run with ABORT.
                return Answer(
                    L,
                    function == null
                        ? raw.sqlite3_exec(open, statements)
                        : TellRows(open, statements, row => function.Call([Arg.To<object?>(L, 4), .. row]) is [0.0, ..])
                );
            }
            finally
            {
                // Runs after a script error too; a count left above 0 would make each later close
                // answer BUSY.
                database.running--;
            }
        }

        /// <summary>Runs the statements and hands over each row: the number of columns, their texts and their names.</summary>
        static int TellRows(sqlite3 database, string statements, Func<object?[], bool> tell)
        {
            while (true)
            {
                // Compiles the first statement and puts the remaining text back into statements.
                // "A; B" thus runs A, then B, and a third round finds no statement and returns OK.
                // A later statement is compiled only after the earlier ones have run, so it may
                // use a table that they created.
                int code = raw.sqlite3_prepare_v2(database, statements, out var statement, out statements);
                if (code != raw.SQLITE_OK || statement.IsInvalid) // the end, or a comment
                    return code;
                using (statement)
                {
                    int count = raw.sqlite3_column_count(statement);
                    // Names are the same for each row of a statement, so they are read once,
                    // before the first step.
                    object?[] names = [.. Enumerable.Range(0, count).Select(i => raw.sqlite3_column_name(statement, i).utf8_to_string())];
                    while ((code = raw.sqlite3_step(statement)) == raw.SQLITE_ROW)
                    {
                        // SQLite converts each value to text here, so the integer 5 arrives as
                        // "5"; a NULL has no text and arrives as null.
                        object?[] texts =
                        [
                            .. Enumerable.Range(0, count).Select(i => raw.sqlite3_column_text(statement, i).utf8_to_string()),
                        ];
                        if (!tell([count, texts, names]))
                            return raw.SQLITE_ABORT;
                    }
                }
                // DONE leads on to the next statement; another code is a failure and leaves the
                // remaining statements unrun. Earlier statements are not undone here.
                if (code != raw.SQLITE_DONE)
                    return code;
            }
        }

        static int LastRow(nint L)
        {
            // A row id has 64 bits, so it goes through Arg.Push and not through Answer, which
            // takes an int.
            Arg.Push(L, raw.sqlite3_last_insert_rowid(Self(L)));
            return 1;
        }

        static int Changes(nint L) => Answer(L, raw.sqlite3_changes(Self(L)));

        static int AllChanges(nint L) => Answer(L, raw.sqlite3_total_changes(Self(L)));

        /// <summary>busy_timeout(milliseconds): how long to wait for a locked file.</summary>
        static int SetPatience(nint L) => Answer(L, raw.sqlite3_busy_timeout(Self(L), Arg.To<int>(L, 2)));

        static int ErrorCode(nint L) => Answer(L, raw.sqlite3_errcode(Self(L)));

        static int ErrorText(nint L)
        {
            PushText(L, raw.sqlite3_errmsg(Self(L)).utf8_to_string());
            return 1;
        }

        static int Prepare(nint L)
        {
            // Compiles only the first statement of the text; what follows it is ignored. On
            // failure the script gets nil and the code, and can ask errmsg for the words.
            int code = raw.sqlite3_prepare_v2(Self(L), Arg.To<string>(L, 2), out var handle);
            if (code == raw.SQLITE_OK)
            {
                Arg.Push(L, new Statement(handle, Arg.Self<Database>(L)));
                return 1;
            }
            lua_pushnil(L);
            lua_pushnumber(L, code);
            return 2;
        }

        static int ListRows(nint L) => Walk(L, RowKind.List);

        static int NamedRows(nint L) => Walk(L, RowKind.Named);

        static int ValueRows(nint L) => Walk(L, RowKind.Values);

        /// <summary>
        /// Unlike prepare, this throws when the text does not compile, since a loop has no place to
        /// look at a code. The script never sees the statement, so the Rows own it and finalize it
        /// at the end.
        /// </summary>
        static int Walk(nint L, RowKind kind)
        {
            var database = Self(L);
            if (raw.sqlite3_prepare_v2(database, Arg.To<string>(L, 2), out var handle) != raw.SQLITE_OK)
                throw new InvalidOperationException(raw.sqlite3_errmsg(database).utf8_to_string());
            Arg.Push(L, new Rows(new Statement(handle, Arg.Self<Database>(L)), kind, true));
            return 1;
        }
    }

    /// <summary>A prepared statement. Columns count from 0, parameters from 1, as in SQLite itself.</summary>
    sealed class Statement(sqlite3_stmt handle, Database database)
    {
        /// <summary>
        /// Null once finalized, after which Open throws.
        /// </summary>
        public sqlite3_stmt? handle = handle;
        /// <summary>
        /// Registry slots of the column names as script strings, in column order. The first named
        /// row or named type table fills them, and later ones reuse them.
        /// </summary>
        int[]? keys;

        public static Member Find(string name, bool isStatic) =>
            name switch
            {
                "bind" => new(MemberKind.One, &Bind),
                "bind_values" => new(MemberKind.One, &BindValues),
                "bind_names" => new(MemberKind.One, &BindNames),
                "bind_blob" => new(MemberKind.One, &BindBlob),
                "bind_parameter_count" => new(MemberKind.One, &ParameterCount),
                "bind_parameter_name" => new(MemberKind.One, &ParameterName),
                "isopen" => new(MemberKind.One, &IsOpen),
                "last_insert_rowid" => new(MemberKind.One, &LastRow),
                "step" => new(MemberKind.One, &Step),
                "reset" => new(MemberKind.One, &Reset),
                "finalize" => new(MemberKind.One, &End),
                "columns" => new(MemberKind.One, &Columns),
                "get_name" => new(MemberKind.One, &GetName),
                "get_names" => new(MemberKind.One, &GetNames),
                "get_unames" => new(MemberKind.Many, &GetSingleNames),
                "get_type" => new(MemberKind.One, &GetDeclared),
                "get_types" => new(MemberKind.One, &GetTypes),
                "get_utypes" => new(MemberKind.Many, &GetSingleTypes),
                "get_named_types" => new(MemberKind.One, &GetNamedTypes),
                "get_value" => new(MemberKind.One, &GetValue),
                "get_values" => new(MemberKind.One, &GetValues),
                "get_uvalues" => new(MemberKind.Many, &GetSingleValues),
                "get_named_values" => new(MemberKind.One, &GetNamedValues),
                "rows" => new(MemberKind.One, &ListRows),
                "nrows" => new(MemberKind.One, &NamedRows),
                "urows" => new(MemberKind.One, &ValueRows),
                _ => default,
            };

        public sqlite3_stmt Open => handle ?? throw new InvalidOperationException("the statement is finalized");

        static sqlite3_stmt Self(nint L) => Arg.Self<Statement>(L).Open;

        /// <summary>
        /// Finalizing again does nothing and answers OK. The first time, SQLite returns the code of
        /// the latest step if that failed, so a failure here need not mean that finalizing failed.
        /// </summary>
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
            // Stack place 2 holds the value for parameter 1: bind_values(7, "x") binds 7 to
            // parameter 1 and "x" to 2. The first failure ends the loop, and parameters without an
            // argument keep what they had.
            for (int i = 2; i <= lua_gettop(L) && code == raw.SQLITE_OK; i++)
                code = Bind(L, statement, i - 1, i);
            return Answer(L, code);
        }

        /// <summary>Binds each parameter from a table: a named one by its name, the others by their number.</summary>
        static int BindNames(nint L)
        {
            var statement = Self(L);
            if (lua_type(L, 2) != TTable)
                throw new InvalidOperationException("bind_names: a table expected");
            int code = raw.SQLITE_OK;
            for (int i = 1; i <= raw.sqlite3_bind_parameter_count(statement) && code == raw.SQLITE_OK; i++)
            {
                string? name = raw.sqlite3_bind_parameter_name(statement, i).utf8_to_string();
                // The table's key lacks SQLite's mark: ":id" is looked up as "id". A nameless
                // parameter, or a numbered one such as "?5", is looked up by its number.
                if (name is [':' or '$' or '@', ..])
                    PushText(L, name.AsSpan(1));
                else
                    lua_pushnumber(L, i);
                // Replaces the key on top of the stack by the value, without metamethods. A
                // missing key gives nil and so binds NULL.
                lua_rawget(L, 2);
                code = Bind(L, statement, i, lua_gettop(L));
                // Pops the value, so that the stack is as high at the start of each round and does
                // not grow with the number of parameters.
                lua_settop(L, -2);
            }
            return Answer(L, code);
        }

        /// <summary>
        /// Bind stores a script string as text; this stores the same bytes as a blob, which SQLite
        /// compares and sorts differently.
        /// </summary>
        static int BindBlob(nint L) => Answer(L, raw.sqlite3_bind_blob(Self(L), Arg.To<int>(L, 2), Arg.To<byte[]>(L, 3)));

        static int ParameterCount(nint L) => Answer(L, raw.sqlite3_bind_parameter_count(Self(L)));

        static int ParameterName(nint L)
        {
            Arg.Push(L, raw.sqlite3_bind_parameter_name(Self(L), Arg.To<int>(L, 2)).utf8_to_string());
            return 1;
        }

        static int IsOpen(nint L)
        {
            Arg.Push(L, Arg.Self<Statement>(L).handle != null);
            return 1;
        }

        static int LastRow(nint L)
        {
            Arg.Push(L, raw.sqlite3_last_insert_rowid(raw.sqlite3_db_handle(Self(L))));
            return 1;
        }

        /// <summary>
        /// Lua's type for an absent argument lies below nil's, so a missing value binds NULL like
        /// nil. Flags become 1 or 0. A number with a fraction such as 2.5 is bound as a double,
        /// while 3.0 becomes the integer 3. Other kinds are left to Arg.To, which has to make a
        /// 64-bit integer of them.
        /// </summary>
        static int Bind(nint L, sqlite3_stmt statement, int parameter, int i) =>
            lua_type(L, i) switch
            {
                <= TNil => raw.sqlite3_bind_null(statement, parameter),
                TString => raw.sqlite3_bind_text(statement, parameter, Bytes(L, i)),
                TBool => raw.sqlite3_bind_int(statement, parameter, lua_toboolean(L, i)),
                TNumber when lua_tonumber(L, i) is var d && d != Math.Floor(d) => raw.sqlite3_bind_double(statement, parameter, d),
                _ => raw.sqlite3_bind_int64(statement, parameter, Arg.To<long>(L, i)),
            };

        static int Step(nint L) => Answer(L, Arg.Self<Statement>(L).Step());

        /// <summary>
        /// Both the script's step and Rows come through here, so that the checks and the count hold
        /// for both.
        /// </summary>
        public int Step()
        {
            var statement = Open;
            // The statement may still be valid in SQLite after its database was closed, but it
            // could call script functions that are released by now.
            if (database.hasLostFunctions)
                throw new InvalidOperationException("the database is closed");
            // A count and not a flag, because calls nest: a function called by one step may step
            // another statement. The count goes 1, 2, 1, and close still answers BUSY until the
            // outer step ends.
            database.running++;
            try
            {
                return raw.sqlite3_step(statement);
            }
            finally
            {
                database.running--;
            }
        }

        /// <summary>
        /// Makes the statement ready to run from its first row. Bound values stay; the code is that
        /// of the latest step if it failed.
        /// </summary>
        static int Reset(nint L) => Answer(L, raw.sqlite3_reset(Self(L)));

        static int End(nint L) => Answer(L, Arg.Self<Statement>(L).Finish());

        static int Columns(nint L) => Answer(L, raw.sqlite3_column_count(Self(L)));

        static int GetName(nint L) => PushOne(L, &PushName);

        static int GetNames(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.List, &PushName);

        static int GetSingleNames(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.Values, &PushName);

        static int GetDeclared(nint L) => PushOne(L, &PushType);

        static int GetTypes(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.List, &PushType);

        static int GetSingleTypes(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.Values, &PushType);

        static int GetNamedTypes(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.Named, &PushType);

        static int GetValue(nint L) => PushOne(L, &PushColumn);

        static int GetValues(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.List);

        static int GetSingleValues(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.Values);

        static int GetNamedValues(nint L) => Arg.Self<Statement>(L).PushRow(L, RowKind.Named);

        /// <summary>
        /// The push function decides whether name, declared type or value is given. The column
        /// number comes from the script and counts from 0.
        /// </summary>
        static int PushOne(nint L, delegate* <nint, sqlite3_stmt, int, void> push)
        {
            push(L, Self(L), Arg.To<int>(L, 2));
            return 1;
        }

        static int ListRows(nint L) => Walk(L, RowKind.List);

        static int NamedRows(nint L) => Walk(L, RowKind.Named);

        static int ValueRows(nint L) => Walk(L, RowKind.Values);

        static int Walk(nint L, RowKind kind)
        {
            // The statement stays the script's own: false makes the Rows reset it at the end, so
            // that it can be walked again. A finalized statement is noticed only at the first
            // step.
            Arg.Push(L, new Rows(Arg.Self<Statement>(L), kind, false));
            return 1;
        }

        /// <summary>Pushes the current row; returns the number of script values pushed.</summary>
        public int PushRow(nint L, RowKind kind) => PushRow(L, kind, &PushColumn);

        /// <summary>Pushes one thing for each column: its value, its name or its type.</summary>
        int PushRow(nint L, RowKind kind, delegate* <nint, sqlite3_stmt, int, void> push)
        {
            var statement = Open;
            int count = raw.sqlite3_column_count(statement);
            if (kind == RowKind.Values)
            {
                // All columns lie on the stack at once, and Lua does not grow it by itself when
                // values are pushed. Three columns ask for 3 + 20 places. The table forms need no
                // such check for their columns, as each value leaves the stack before the next
                // comes.
                if (lua_checkstack(L, count + PushingRoom) == 0)
                    throw new InvalidOperationException($"{count} columns are too many for single values: use rows or nrows");
                for (int i = 0; i < count; i++)
                    push(L, statement, i);
                return count;
            }
            bool named = kind == RowKind.Named;
            // Each name becomes a script string once; for each row it is then fetched by its slot,
            // which spares converting the text again.
            if (named)
                keys ??= Enumerable
                    .Range(0, count)
                    .Select(i => LuaHost.Current!.KeySlot(raw.sqlite3_column_name(statement, i).utf8_to_string()))
                    .ToArray();
            // The table gets its full size at once, in the array part for a list and in the hash
            // part for names.
            lua_createtable(L, named ? 0 : count, named ? count : 0);
            // Kept as an absolute place, since the pushes below move the top of the stack.
            int row = lua_gettop(L);
            for (int i = 0; i < count; i++)
            {
                // lua_rawset takes the key from below the value, so the name must be pushed first.
                // Of two columns with the same name the later one stays. A NULL is nil and leaves
                // no entry.
                if (named)
                    lua_rawgeti(L, Registry, keys![i]);
                push(L, statement, i);
                if (named)
                    lua_rawset(L, row);
                else
                    lua_rawseti(L, row, i + 1);
            }
            // The filled table is the one result, however many columns it holds.
            return 1;
        }

        static void PushName(nint L, sqlite3_stmt statement, int i) => Arg.Push(L, raw.sqlite3_column_name(statement, i).utf8_to_string());

        /// <summary>Pushes the type that the table's definition gives the column; nil for an expression.</summary>
        static void PushType(nint L, sqlite3_stmt statement, int i) =>
            Arg.Push(L, raw.sqlite3_column_decltype(statement, i).utf8_to_string());

        static void PushColumn(nint L, sqlite3_stmt statement, int i)
        {
            // The type is that of the value in this row, not the declared one: SQLite lets a
            // column hold different types in different rows.
            switch (raw.sqlite3_column_type(statement, i))
            {
                case raw.SQLITE_INTEGER:
                    // A double is exact only up to 2^53, so 64-bit integers are left to Arg.Push
                    // and not pushed as plain numbers.
                    Arg.Push(L, raw.sqlite3_column_int64(statement, i));
                    break;
                case raw.SQLITE_FLOAT:
                    lua_pushnumber(L, raw.sqlite3_column_double(statement, i));
                    break;
                case raw.SQLITE_TEXT or raw.SQLITE_BLOB:
                    // Script strings are bytes, so text and blobs are handed over alike, without
                    // decoding.
                    PushBytes(L, raw.sqlite3_column_blob(statement, i));
                    break;
                default:
                    lua_pushnil(L);
                    break;
            }
        }
    }

    /// <summary>
    /// The form in which a row reaches the script. For columns a = 7 and b = 8, List gives {7, 8},
    /// Named gives {a = 7, b = 8}, and Values gives 7 and 8 as two results.
    /// </summary>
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

        /// <summary>
        /// The state and control values that a loop passes are not read: the position is kept by
        /// the statement.
        /// </summary>
        static int Next(nint L) => Arg.Self<Rows>(L).Advance(L);

        int Advance(nint L)
        {
            int code = statement.Step();
            if (code == raw.SQLITE_ROW)
                return statement.PushRow(L, kind);
            // Looks the text up by the code alone, so it does not depend on the connection, whose
            // message the clean-up below could change.
            string? failure = code == raw.SQLITE_DONE ? null : raw.sqlite3_errstr(code).utf8_to_string();
            // Clean-up comes before the throw, so that a failed loop also lets go of its
            // statement. Called again after the end, an owned statement throws as finalized, while
            // a borrowed one starts over from its first row.
            if (own)
                statement.Finish();
            else
                raw.sqlite3_reset(statement.Open);
            if (failure != null)
                throw new InvalidOperationException(failure);
            // A first result of nil is what ends a script's for loop.
            lua_pushnil(L);
            return 1;
        }
    }
}

using SQLitePCL;
using static Scripting.Lua;

/// <summary>
/// Functions, aggregates, collations and hooks that scripts write. SQLite's native code calls them, so no exception may leave them: a
/// failing SQL function fails its statement, and the failure of any other costs one log line.
/// </summary>
static unsafe partial class SqliteModule
{
    sealed partial class Database
    {
        /// <summary>What SQLite may call, by its purpose: a new callback takes the place of the old one.</summary>
        readonly Dictionary<string, Callback> callbacks = [];

        /// <summary>The functions and collations that SQLite knows, by their purpose.</summary>
        readonly HashSet<string> installed = [];

        bool CallsScripts => installed.Count + callbacks.Count > 0;

        static Member FindCallback(string name) =>
            name switch
            {
                "create_function" => new(MemberKind.One, &CreateFunction),
                "create_aggregate" => new(MemberKind.One, &CreateAggregate),
                "create_collation" => new(MemberKind.One, &CreateCollation),
                "update_hook" => new(MemberKind.One, &HookUpdate),
                "commit_hook" => new(MemberKind.One, &HookCommit),
                "rollback_hook" => new(MemberKind.One, &HookRollback),
                "progress_handler" => new(MemberKind.One, &HandleProgress),
                "trace" => new(MemberKind.One, &Trace),
                "interrupt" => new(MemberKind.One, &Interrupt),
                _ => default,
            };

        /// <summary>create_function(name, arguments, function, [data]): the function gets a context and the arguments.</summary>
        static int CreateFunction(nint L)
        {
            var database = Self(L);
            string name = Arg.To<string>(L, 2);
            int count = Arg.To<int>(L, 3);
            string purpose = $"function {name} {count}";
            var function = CallerOf(Replace(L, purpose, 4, 5), purpose);
            return Install(L, purpose, () => raw.sqlite3_create_function(database, name, count, null, function));
        }

        /// <summary>
        /// create_aggregate(name, arguments, step, final, [data]): step gets a context and the arguments of each row, final the context.
        /// </summary>
        static int CreateAggregate(nint L)
        {
            var database = Self(L);
            string name = Arg.To<string>(L, 2);
            int count = Arg.To<int>(L, 3);
            string purpose = $"aggregate {name} {count}";
            var step = StepperOf(Replace(L, purpose, 4, 6), purpose);
            string end = "end of " + purpose;
            var final = FinisherOf(Replace(L, end, 5, 6), end);
            return Install(L, purpose, () => raw.sqlite3_create_function(database, name, count, null, step, final));
        }

        /// <summary>create_collation(name, function): the function compares two texts, and returns a number below, at or above 0.</summary>
        static int CreateCollation(nint L)
        {
            var database = Self(L);
            string name = Arg.To<string>(L, 2);
            string purpose = "collation " + name;
            var order = OrderOf(Replace(L, purpose, 3), purpose);
            return Install(L, purpose, () => raw.sqlite3_create_collation(database, name, null, order));
        }

        // made apart from their use: SQLite holds these, and they must not hold the database, or one that is never closed would stay for ever

        static delegate_function_scalar CallerOf(Dictionary<string, Callback> callbacks, string purpose) =>
            (context, _, values) => new Context(context).Run(callbacks.GetValueOrDefault(purpose), values);

        static delegate_function_aggregate_step StepperOf(Dictionary<string, Callback> callbacks, string purpose) =>
            (context, _, values) =>
            {
                var group = (Group)(context.state ??= new Group());
                group.Count++;
                new Context(context, group).Run(callbacks.GetValueOrDefault(purpose), values);
            };

        static delegate_function_aggregate_final FinisherOf(Dictionary<string, Callback> callbacks, string purpose) =>
            (context, _) =>
            {
                var group = context.state as Group ?? new Group(); // there may have been no row
                new Context(context, group).Run(callbacks.GetValueOrDefault(purpose), []);
                (group.Data as LuaRef)?.Dispose();
            };

        static strdelegate_collation OrderOf(Dictionary<string, Callback> callbacks, string purpose) =>
            (_, a, b) => callbacks.GetValueOrDefault(purpose)?.Function.Answer(a, b) is [double order, ..] ? Math.Sign(order) : 0;

        /// <summary>update_hook(function, [data]): the function gets data, the kind of change, database, table and row id.</summary>
        static int HookUpdate(nint L)
        {
            var database = Self(L);
            var hook = Replace(L, "update", 2, 3).GetValueOrDefault("update");
            raw.sqlite3_update_hook(
                database,
                hook == null ? null : (_, kind, schema, table, row) => hook.Function.Report(hook.Data, kind, schema, table, row),
                null
            );
            return AnswerNothing(L);
        }

        /// <summary>commit_hook(function, [data]): the commit becomes a rollback if the function returns anything but false or nil.</summary>
        static int HookCommit(nint L)
        {
            var database = Self(L);
            var hook = Replace(L, "commit", 2, 3).GetValueOrDefault("commit");
            raw.sqlite3_commit_hook(
                database,
                hook == null ? null : _ => hook.Function.Answer(hook.Data) is not (null or [] or [null or false, ..]) ? 1 : 0,
                null
            );
            return AnswerNothing(L);
        }

        static int HookRollback(nint L)
        {
            var database = Self(L);
            var hook = Replace(L, "rollback", 2, 3).GetValueOrDefault("rollback");
            raw.sqlite3_rollback_hook(database, hook == null ? null : _ => hook.Function.Report(hook.Data), null);
            return AnswerNothing(L);
        }

        /// <summary>
        /// progress_handler(steps, function, [data]): called after so many steps of a statement, which ends unless the function returns
        /// nothing, false or 0.
        /// </summary>
        static int HandleProgress(nint L)
        {
            var database = Self(L);
            int steps = Arg.Or(L, 2, 0);
            var handler = Replace(L, "progress", 3, 4).GetValueOrDefault("progress");
            raw.sqlite3_progress_handler(
                database,
                steps,
                handler == null
                    ? null
                    : _ => handler.Function.Answer(handler.Data) is not (null or [] or [null or false or 0.0, ..]) ? 1 : 0,
                null
            );
            return AnswerNothing(L);
        }

        /// <summary>trace(function, [data]): the function gets data and the text of each statement that begins.</summary>
        static int Trace(nint L)
        {
            var database = Self(L);
            var listener = Replace(L, "trace", 2, 3).GetValueOrDefault("trace");
            raw.sqlite3_trace(
                database,
                listener == null ? null : (_, statement) => listener.Function.Report(listener.Data, statement),
                null
            );
            return AnswerNothing(L);
        }

        static int Interrupt(nint L)
        {
            raw.sqlite3_interrupt(Self(L));
            return AnswerNothing(L);
        }

        /// <summary>Reads a function and its data from the arguments, in place of an earlier one; nil only drops that.</summary>
        static Dictionary<string, Callback> Replace(nint L, string purpose, int function, int data = int.MaxValue)
        {
            var callbacks = Arg.Self<Database>(L).callbacks;
            if (callbacks.Remove(purpose, out var old))
                old.Dispose();
            if (Arg.To<LuaFunctionRef?>(L, function) is { } given)
                callbacks[purpose] = new Callback(given, data <= lua_gettop(L) ? Arg.To<object?>(L, data) : null);
            return callbacks;
        }

        /// <summary>
        /// Makes a function known to SQLite, once: a running statement may still call the first one, which looks up what is in force.
        /// </summary>
        static int Install(nint L, string purpose, Func<int> install)
        {
            var installed = Arg.Self<Database>(L).installed;
            bool done = installed.Contains(purpose) || install() == raw.SQLITE_OK;
            if (done)
                installed.Add(purpose);
            Arg.Push(L, done);
            return 1;
        }

        void DropCallbacks()
        {
            foreach (var callback in callbacks.Values)
                callback.Dispose();
            callbacks.Clear();
        }
    }

    /// <summary>A script's function, and what the script wants to get with each call.</summary>
    sealed record Callback(LuaFunctionRef Function, object? Data) : IDisposable
    {
        public void Dispose()
        {
            Function.Dispose();
            (Data as LuaRef)?.Dispose();
        }
    }

    /// <summary>What an aggregate keeps between the rows of one group.</summary>
    sealed class Group
    {
        public int Count;
        public object? Data;
    }

    /// <summary>What an SQL function gets first: through it the script gives its result. Of no use after the call.</summary>
    sealed class Context(sqlite3_context context, Group? group = null)
    {
        readonly sqlite3_context context = context;
        readonly Group? group = group;
        object? data;
        bool ended;

        public static Member Find(string name, bool isStatic) =>
            name switch
            {
                "result" => new(MemberKind.One, &GiveResult),
                "result_null" => new(MemberKind.One, &GiveNull),
                "result_number" or "result_double" => new(MemberKind.One, &GiveNumber),
                "result_int" => new(MemberKind.One, &GiveInteger),
                "result_text" => new(MemberKind.One, &GiveText),
                "result_blob" => new(MemberKind.One, &GiveBlob),
                "result_error" => new(MemberKind.One, &GiveError),
                "user_data" => new(MemberKind.One, &GetData),
                "aggregate_count" => new(MemberKind.One, &GetCount),
                "get_aggregate_data" => new(MemberKind.One, &GetGroupData),
                "set_aggregate_data" => new(MemberKind.One, &SetGroupData),
                _ => default,
            };

        public void Run(Callback? function, sqlite3_value[] values)
        {
            try
            {
                if (function == null)
                    throw new InvalidOperationException("the script has removed this function");
                data = function.Data;
                function.Function.Call([this, .. values.Select(Read)]);
            }
            catch (Exception e)
            {
                raw.sqlite3_result_error(context, e.Message);
            }
            ended = true;
        }

        static object? Read(sqlite3_value value) =>
            raw.sqlite3_value_type(value) switch
            {
                raw.SQLITE_INTEGER => raw.sqlite3_value_int64(value),
                raw.SQLITE_FLOAT => raw.sqlite3_value_double(value),
                raw.SQLITE_TEXT or raw.SQLITE_BLOB => raw.sqlite3_value_blob(value).ToArray(),
                _ => null,
            };

        static sqlite3_context Self(nint L)
        {
            var self = Arg.Self<Context>(L);
            return self.ended ? throw new InvalidOperationException("the SQL function has ended") : self.context;
        }

        static Group GroupOf(nint L) => Arg.Self<Context>(L).group ?? throw new InvalidOperationException("this is no aggregate");

        static int GiveResult(nint L)
        {
            switch (lua_type(L, 2))
            {
                case <= TNil:
                    return GiveNull(L);
                case TString:
                    return GiveText(L);
                case TBool:
                    raw.sqlite3_result_int(Self(L), lua_toboolean(L, 2));
                    return AnswerNothing(L);
                case TNumber when lua_tonumber(L, 2) is var number && (number != Math.Floor(number) || Math.Abs(number) >= long.MaxValue):
                    return GiveNumber(L);
                default:
                    return GiveInteger(L);
            }
        }

        static int GiveNull(nint L)
        {
            raw.sqlite3_result_null(Self(L));
            return AnswerNothing(L);
        }

        static int GiveNumber(nint L)
        {
            raw.sqlite3_result_double(Self(L), Arg.To<double>(L, 2));
            return AnswerNothing(L);
        }

        static int GiveInteger(nint L)
        {
            raw.sqlite3_result_int64(Self(L), Arg.To<long>(L, 2));
            return AnswerNothing(L);
        }

        static int GiveText(nint L)
        {
            raw.sqlite3_result_text(Self(L), Bytes(L, 2));
            return AnswerNothing(L);
        }

        static int GiveBlob(nint L)
        {
            raw.sqlite3_result_blob(Self(L), Bytes(L, 2));
            return AnswerNothing(L);
        }

        static int GiveError(nint L)
        {
            raw.sqlite3_result_error(Self(L), Arg.To<string>(L, 2));
            return AnswerNothing(L);
        }

        static int GetData(nint L)
        {
            Arg.Push(L, Arg.Self<Context>(L).data);
            return 1;
        }

        static int GetCount(nint L) => Answer(L, GroupOf(L).Count);

        static int GetGroupData(nint L)
        {
            Arg.Push(L, GroupOf(L).Data);
            return 1;
        }

        static int SetGroupData(nint L)
        {
            var group = GroupOf(L);
            (group.Data as LuaRef)?.Dispose();
            group.Data = Arg.To<object?>(L, 2);
            return AnswerNothing(L);
        }
    }

    static int AnswerNothing(nint L)
    {
        lua_pushnil(L);
        return 1;
    }
}

/*
 * Converts script tables to protobuf message bodies and back, led by the schemas of MessageSchema.
 * Open must run first, because it registers the script functions and makes the function that
 * builds the metatables of decoded tables. Encode and Decode find the Shape of the class, then
 * Write and Read go through its fields and come back to themselves through the record and list
 * methods. Values pass over the Lua stack, so the helpers count on fixed stack positions and put
 * the top back where their caller expects it. The buffer, the number lists and the shape cache are
 * static, so two conversions must not overlap.
 */
using static Scripting.Lua;

/// <summary>
/// The script module "pb": bodies of all messages of the catalogue, as tables. <c>encode(class, table)</c>,
/// <c>decode(class, bytes)</c>, <c>class(category, number)</c>.
/// </summary>
static unsafe class ProtobufModule
{
    /// <summary>How deep records may be nested. The catalogue needs four levels; the native stack has room for this many.</summary>
    const int MaxDepth = 6;

    /// <summary>
    /// Filled by Shape.Of on first use, by message name. The shapes hold registry slots and
    /// metatables of one Lua host, so they must not outlive it.
    /// </summary>
    static readonly Dictionary<string, Shape> shapes = [];
    /// <summary>
    /// A body takes up the first writer.Length bytes; what lies behind them may stem from an
    /// earlier message.
    /// </summary>
    static readonly byte[] buffer = new byte[65536];
    /// <summary>
    /// Scratch space for one list of plain numbers, shared by both directions. Nested records may
    /// reuse it, since a list of records keeps nothing of its own in it.
    /// </summary>
    static readonly List<uint> numbers = [];
    static readonly List<double> doubles = [];
    static LuaFunctionRef? makeMeta;

    public static void Open(LuaHost host, string name)
    {
        // Slots and metatables from an earlier host would be wrong in this one, so shapes are
        // built anew as messages are used.
        shapes.Clear();
        // absent fields read as their defaults; an absent list becomes one that the script may fill
        makeMeta = (LuaFunctionRef)
            host.Run(
                """
                return function(defaults, lists)
                  return { __index = function(t, k)
                    local v = defaults[k]
                    if v == nil and lists[k] then v = {} rawset(t, k, v) end
                    return v
                  end }
                end
                """,
                "=pb"
            )![0]!;
        host.Register(typeof(ProtobufModule), name, &Find);
        host.OfferModule(name, name);
    }

    static Member Find(string name, bool isStatic) =>
        name switch
        {
            "encode" => new(MemberKind.One, &Encode),
            "decode" => new(MemberKind.One, &Decode),
            "class" => new(MemberKind.One, &Class),
            _ => default,
        };

    /// <summary>
    /// Takes category and number as arguments 1 and 2. For a pair that the catalogue lacks, null is
    /// pushed in place of a name.
    /// </summary>
    static int Class(nint L)
    {
        Arg.Push(L, MessageSchema.Find(Arg.To<uint>(L, 1), Arg.To<uint>(L, 2))?.Name);
        return 1;
    }

    /// <summary>
    /// Reads the value of an unsigned field. Unlike an argument, a field does not wrap: a count of -1 must not reach the server as four
    /// billion.
    /// </summary>
    static uint Unsigned(nint L, int i) => (uint)Arg.Whole(L, i, 0, uint.MaxValue);

    static int Encode(nint L)
    {
        var shape = ShapeAt(L);
        // Checked before any raw access, because lua_rawget demands a table and does not test for
        // one itself.
        if (lua_type(L, 2) != TTable)
            throw new ArgumentException($"{shape.Name}: table expected");
        var writer = new ProtoWriter(buffer);
        Write(L, 2, ref writer, shape, 0);
        PushBytes(L, buffer.AsSpan(0, writer.Length));
        return 1;
    }

    static int Decode(nint L)
    {
        var shape = ShapeAt(L);
        if (lua_type(L, 2) != TString)
            throw new ArgumentException($"{shape.Name}: bytes expected");
        // The string stays at index 2 below the new table while the reader runs, so Lua cannot
        // collect it in the meantime.
        var reader = new ProtoReader(Bytes(L, 2));
        NewTable(L, shape);
        Read(L, ref reader, shape, 0);
        return 1;
    }

    static Shape ShapeAt(nint L)
    {
        string name = Arg.To<string>(L, 1);
        return Shape.Of(MessageSchema.Find(name) ?? throw new ArgumentException($"there is no message '{name}'"));
    }

    // ---- tables to bodies ----

    static void Write(nint L, int table, ref ProtoWriter w, Shape shape, int depth)
    {
        // The outermost message has depth 0, so depth 6 still passes and depth 7 throws. This also
        // ends the recursion for a table that contains itself.
        if (depth > MaxDepth)
            throw TooDeep(shape);
        // The index where the next push lands. With the class name and table as the two arguments
        // it is 3; for a record field found there, the inner call gets 4.
        int value = lua_gettop(L) + 1;
        foreach (var f in shape.Fields)
        {
            // Pushes the field name from its registry slot, which lua_rawget then replaces with
            // the value. Raw access passes over the metatable, so defaults of a decoded table are
            // not mistaken for fields that were set.
            lua_rawgeti(L, Registry, f.Key);
            lua_rawget(L, table);
            // A nil field is left out unless KeepEmpty is set; WriteList then takes the nil as a
            // list of length 0.
            if (lua_type(L, value) != TNil || f.Schema.KeepEmpty)
                try
                {
                    if (f.Schema.IsList)
                        WriteList(L, value, ref w, f, depth);
                    else
                        WriteValue(L, value, ref w, f, depth);
                }
                catch (LuaArgumentException e)
                {
                    // The new exception is not a LuaArgumentException, so the outer Write calls
                    // let it pass, and the text names the innermost message and field.
                    throw new ArgumentException($"{shape.Name}.{f.Schema.Name}: {e.Fault}");
                }
            // Drops the value, so that the next field lands on the same index again.
            lua_settop(L, value - 1);
        }
    }

    static void WriteValue(nint L, int i, ref ProtoWriter w, Field f, int depth)
    {
        int n = f.Schema.Number;
        switch (f.Schema.Kind)
        {
            case FieldKind.UInt32:
                w.UInt32(n, Unsigned(L, i), f.Schema.Default);
                break;
            case FieldKind.Int32:
                w.Int32(n, Arg.To<int>(L, i));
                break;
            case FieldKind.UInt64:
                w.UInt64(n, Arg.To<ulong>(L, i));
                break;
            case FieldKind.Double:
                w.Double(n, Arg.To<double>(L, i));
                break;
            case FieldKind.Bool:
                w.Bool(n, Arg.To<bool>(L, i));
                break;
            // A Lua string goes out as its raw bytes, without a detour through a C# string. Other
            // values, such as numbers, fall to the next case and are converted.
            case FieldKind.String when lua_type(L, i) == TString:
                // An empty text is left out; the decoded table still reads "" for it, from the
                // defaults of its metatable.
                if (Bytes(L, i) is { Length: > 0 } text)
                    w.Bytes(n, text);
                break;
            case FieldKind.String:
                w.String(n, Arg.To<string>(L, i));
                break;
            case FieldKind.Bytes:
                w.Bytes(n, Arg.To<byte[]>(L, i));
                break;
            default:
                WriteRecord(L, i, ref w, f, depth);
                break;
        }
    }

    static void WriteRecord(nint L, int i, ref ProtoWriter w, Field f, int depth)
    {
        if (lua_type(L, i) != TTable)
            throw new ArgumentException($"{f.Schema.Name}: table expected");
        // Protobuf puts a record's length before its body, and the length is known only once Write
        // is done. So End must follow the whole body and needs the start that Begin returned.
        int start = w.Begin(f.Schema.Number);
        Write(L, i, ref w, f.Record!, depth + 1);
        w.End(start);
    }

    static void WriteList(nint L, int list, ref ProtoWriter w, Field f, int depth)
    {
        if (lua_type(L, list) is not (TTable or TNil))
            throw new ArgumentException($"{f.Schema.Name}: list expected");
        // Nil gets this far only for a field with KeepEmpty.
        int count = lua_type(L, list) == TNil ? 0 : Length(L, list);
        numbers.Clear();
        doubles.Clear();
        for (int k = 1; k <= count; k++)
        {
            // The list must be on top of the stack, as Write leaves it, so that the element lands
            // at list + 1.
            lua_rawgeti(L, list, k);
            if (f.Schema.Kind == FieldKind.UInt32)
                numbers.Add(Unsigned(L, list + 1));
            else if (f.Schema.Kind == FieldKind.Double)
                doubles.Add(Arg.To<double>(L, list + 1));
            else
                WriteRecord(L, list + 1, ref w, f, depth);
            lua_settop(L, list);
        }
        // Numbers are gathered first and written in one go. Records were already written one by
        // one in the loop, so nothing remains to be done for them.
        if (f.Schema.Kind == FieldKind.UInt32)
            w.UInt32List(f.Schema.Number, numbers, f.Schema.KeepEmpty);
        else if (f.Schema.Kind == FieldKind.Double)
            w.DoubleList(f.Schema.Number, doubles);
    }

    // ---- bodies to tables ----

    static void NewTable(nint L, Shape shape)
    {
        // The field count is only a size hint. Read stores just what the bytes contain, and the
        // metatable answers for the rest.
        lua_createtable(L, 0, shape.Fields.Length);
        Arg.Push(L, shape.Meta);
        lua_setmetatable(L, -2);
    }

    /// <summary>
    /// Fills the table on top of the stack. The list that is being read stays above the table, since a list's elements follow each other.
    /// </summary>
    static void Read(nint L, ref ProtoReader r, Shape shape, int depth)
    {
        if (depth > MaxDepth)
            throw TooDeep(shape);
        int table = lua_gettop(L);
        int list = table + 1;
        int count = 0;
        Field? current = null;
        while (r.Next(out int number))
        {
            if (shape.Find(number) is not { } f)
            {
                // An unknown field must still be read past, or its content would be taken for the
                // next field's tag.
                r.Skip(number);
                continue;
            }
            if (f.Schema.IsList)
            {
                // Lists may be interleaved. If two elements of A are followed by one of B and
                // another of A, OpenList finds A's list again with length 2, and the element goes
                // to index 3. Plain fields in between leave the open list in place.
                if (f != current)
                    count = OpenList(L, table, current = f);
                count = ReadList(L, ref r, f, list, count, depth);
                continue;
            }
            if (f.Schema.Kind == FieldKind.Record)
                ReadRecord(L, ref r, f, table, depth);
            else
            {
                // lua_rawset wants the key below the value and pops both, so ReadValue must push
                // exactly one value. A plain field that comes twice keeps the later value.
                lua_rawgeti(L, Registry, f.Key);
                ReadValue(L, ref r, f, table);
                lua_rawset(L, table);
            }
        }
        // Removes the last open list, so that the filled table is on top again, where Decode and
        // ReadList expect it.
        lua_settop(L, table);
    }

    static void ReadValue(nint L, ref ProtoReader r, Field f, int table)
    {
        switch (f.Schema.Kind)
        {
            case FieldKind.UInt32:
                lua_pushnumber(L, r.UInt32());
                break;
            case FieldKind.Int32:
                lua_pushnumber(L, r.Int32());
                break;
            case FieldKind.UInt64:
                // A double is exact for all whole numbers only up to 2^53. The 32-bit kinds stay
                // below that, but this one may not, so it goes through Arg.Push.
                Arg.Push(L, r.UInt64());
                break;
            case FieldKind.Double:
                lua_pushnumber(L, r.Double());
                break;
            case FieldKind.Bool:
                Arg.Push(L, r.Bool());
                break;
            case FieldKind.String:
                PushBytes(L, r.Bytes());
                break;
            default: // a byte field that comes twice yields both parts joined
                lua_rawgeti(L, Registry, f.Key);
                lua_rawget(L, table);
                byte[]? held = lua_type(L, -1) == TString ? Bytes(L, -1).ToArray() : null;
                // Takes off the looked-up value; the key that Read pushed must lie directly below
                // the result.
                lua_settop(L, -2);
                PushBytes(L, held == null ? r.Bytes() : r.Bytes(held));
                break;
        }
    }

    /// <summary>Reads a record field. A record that comes twice is merged.</summary>
    static void ReadRecord(nint L, ref ProtoReader r, Field f, int table, int depth)
    {
        int top = lua_gettop(L);
        // Taken from the outer reader before anything else; the inner reader then covers this
        // record's bytes alone.
        var inner = r.Record();
        lua_rawgeti(L, Registry, f.Key);
        lua_rawget(L, table);
        if (lua_type(L, -1) != TTable)
        {
            lua_settop(L, top);
            NewTable(L, f.Record!);
            lua_rawgeti(L, Registry, f.Key);
            // Stores a copy of the reference, because lua_rawset pops it and Read needs the table
            // itself on top.
            lua_pushvalue(L, -2);
            lua_rawset(L, table);
        }
        Read(L, ref inner, f.Record!, depth + 1);
        lua_settop(L, top);
    }

    /// <summary>Pushes a field's list above the table, making the list if need be. Returns the list's length.</summary>
    static int OpenList(nint L, int table, Field f)
    {
        // Drops the list of another field, if one is open, since Read expects the current list at
        // table + 1.
        lua_settop(L, table);
        lua_rawgeti(L, Registry, f.Key);
        lua_rawget(L, table);
        if (lua_type(L, -1) == TTable)
            return Length(L, table + 1);
        lua_settop(L, table);
        lua_createtable(L, 4, 0);
        lua_rawgeti(L, Registry, f.Key);
        lua_pushvalue(L, -2);
        lua_rawset(L, table);
        return 0;
    }

    /// <summary>
    /// Appends what the reader yields and returns the new length, so Read need not measure the list
    /// each time. With count 2 and three numbers read, they go to indexes 3 to 5 and 5 is returned.
    /// </summary>
    static int ReadList(nint L, ref ProtoReader r, Field f, int list, int count, int depth)
    {
        switch (f.Schema.Kind)
        {
            case FieldKind.UInt32:
                numbers.Clear();
                r.UInt32List(numbers);
                foreach (uint number in numbers)
                {
                    lua_pushnumber(L, number);
                    lua_rawseti(L, list, ++count);
                }
                return count;
            case FieldKind.Double:
                doubles.Clear();
                r.DoubleList(doubles);
                foreach (double number in doubles)
                {
                    lua_pushnumber(L, number);
                    lua_rawseti(L, list, ++count);
                }
                return count;
            default:
                var inner = r.Record();
                NewTable(L, f.Record!);
                // Leaves the filled record on top, from where lua_rawseti moves it into the list.
                Read(L, ref inner, f.Record!, depth + 1);
                lua_rawseti(L, list, ++count);
                return count;
        }
    }

    static InvalidDataException TooDeep(Shape shape) => new($"{shape.Name}: more than {MaxDepth} records stand inside each other");

    /// <summary>
    /// A message class with what is cached to convert its tables quickly: the registry slots of its field names, and the defaults of absent
    /// fields.
    /// </summary>
    sealed class Shape
    {
        readonly MessageSchema schema;

        public static Shape Of(MessageSchema schema) =>
            shapes.TryGetValue(schema.Name, out var known) ? known : shapes[schema.Name] = new(schema);

        Shape(MessageSchema schema)
        {
            this.schema = schema;
            Fields = schema.Fields.Select(f => new Field(f)).ToArray();
            foreach (var f in Fields)
            {
                // The array is indexed by field number: with length 5, number 12 makes it grow to
                // 13. Gaps stay null and count as unknown fields.
                if (f.Schema.Number >= byNumber.Length)
                    Array.Resize(ref byNumber, f.Schema.Number + 1);
                byNumber[f.Schema.Number] = f;
            }
        }

        Field?[] byNumber = [];
        public string Name => schema.Name;
        public Field[] Fields { get; }
        public LuaTableRef Meta => field ??= MakeMeta();

        /// <summary>
        /// The cast turns a negative number into a huge one, so one comparison checks both ends of
        /// the range.
        /// </summary>
        public Field? Find(int number) => (uint)number < (uint)byNumber.Length ? byNumber[number] : null;

        LuaTableRef MakeMeta()
        {
            // The references may be released after the call, because the metatable's __index
            // function keeps both tables alive.
            using var defaults = LuaHost.Current!.NewTable();
            using var lists = LuaHost.Current.NewTable();
            // Lists are only marked, since an empty table among the defaults would be shared by
            // all messages of the class. Absent record and byte fields get no entry and read as
            // nil.
            foreach (var f in Fields)
                if (f.Schema.IsList)
                    lists.Set(f.Schema.Name, true);
                else if (f.Schema.Kind is not (FieldKind.Record or FieldKind.Bytes))
                    defaults.Set(
                        f.Schema.Name,
                        f.Schema.Kind switch
                        {
                            FieldKind.String => "",
                            FieldKind.Bool => false,
                            _ => (double)f.Schema.Default,
                        }
                    );
            return (LuaTableRef)makeMeta!.Call(defaults, lists)![0]!;
        }
    }

    sealed class Field(FieldSchema schema)
    {
        public FieldSchema Schema { get; } = schema;
        /// <summary>
        /// The registry slot that holds the field name, so that conversions can push it by index.
        /// Needs a current LuaHost.
        /// </summary>
        public int Key { get; } = LuaHost.Current!.KeySlot(schema.Name);
        /// <summary>
        /// Resolved on first use, not in the constructor, so that a message that contains its own
        /// class does not build shapes without end.
        /// </summary>
        public Shape? Record => field ??= Schema.Record is { } record ? Shape.Of(record) : null;
    }
}

using uiext;

public sealed partial class LuaBehaviour
{
    const string OWNER = "__obj";
    const string SELF = "lb";

    /// <summary>For each script table, the keys that this object has set in it; <see cref="Unbind"/> removes them.</summary>
    readonly Dictionary<LuaTableRef, List<string>> bindedItems = [];

    /// <summary>Binds this object as a part of another: its named objects go into the given table of the owner's script.</summary>
    public void bindAsSubItem(LuaTableRef tb)
    {
        Bind(tb, bindObjs);
        WriteOwn(tb);
    }

    void WriteOwn(LuaTableRef table)
    {
        Write(table, "transform", Transform);
        Write(table, "gameObject", GameObject);
        Write(table, SELF, this);
    }

    void Bind(LuaTableRef table, List<BindItem> items)
    {
        foreach (var item in items)
        {
            if (item.obj != null)
                Bind(table, item.name, item.obj);
            else if (item.objArr != null)
                Bind(table, item.name, item.objArr);
        }
    }

    void Bind(LuaTableRef table, string name, EngineObject obj)
    {
        if (obj is LuaSubItem group)
            Bind(table, group.bindObjs);
        else if (obj is PrefabStub stub)
            BindPart(table, name, PartOf(stub));
        else if (obj is LuaBehaviour part)
            BindPart(table, name, part);
        else
            Write(table, name, obj);
    }

    /// <summary>Binds an array of objects. The parts of its stubs also get a numbered name each: cell0, cell1, …</summary>
    void Bind(LuaTableRef table, string name, EngineObject[] objects)
    {
        for (int i = 0; i < objects.Length; i++)
            if (objects[i] is PrefabStub stub)
                BindPart(table, name + i, PartOf(stub));
        Write(table, name, objects);
    }

    static void BindPart(LuaTableRef table, string name, LuaBehaviour? part)
    {
        if (part != null && (table.Get(name) as LuaTableRef ?? table.NewTable(name)) is { } own)
            part.bindAsSubItem(own);
    }

    static LuaBehaviour? PartOf(PrefabStub stub)
    {
        stub.InstantiateTemplate();
        return stub.Transform.ChildCount > 0 ? stub.Transform.GetChild(0).GameObject.GetComponent<LuaBehaviour>() : null;
    }

    void Write(LuaTableRef table, string name, object value)
    {
        table.Set(name, value);
        if (!bindedItems.TryGetValue(table, out var names))
            bindedItems[table] = names = [];
        names.Add(name);
    }

    /// <summary>
    /// Removes the bound names from the script's tables, unless another object has bound the same class or part since and owns them now: a
    /// panel that is closed and opened at once begins before the former one ends.
    /// </summary>
    void Unbind()
    {
        bool owner = self is { IsSet: true } && self.Get(OWNER) is double id && id == InstanceId;
        foreach (var (table, names) in bindedItems)
        {
            if (owner && table.IsSet && !IsTakenOver(table))
                foreach (string name in names)
                    table.Set(name, null);
            table.Dispose();
        }
        self?.Dispose();
        bindedItems.Clear();
        bindObjs.Clear();
    }

    /// <summary>Whether another behaviour has bound the table since. The script itself may have cleared the field.</summary>
    bool IsTakenOver(LuaTableRef table) => table.Get(SELF) is LuaBehaviour other && !ReferenceEquals(other, this);
}

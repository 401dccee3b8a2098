/*
 * Keeps the children of its object as a list of copies of one prefab, which is loaded at the first
 * need and held for later copies. UpdateItems reuses children by index and creates what is
 * lacking, while AddItem always appends one.
 */
using kq.res;

/// <summary>Items of one template, each bound to its own script.</summary>
[LuaVisible("LuaList")]
public sealed class LuaList : Component
{
    [Authored]
    public string prefab = "";
    GameObject? prefabObj;

    public LuaBehaviour? GetItem(int index) => Transform.GetChild(index).GameObject.GetComponent<LuaBehaviour>();

    public LuaBehaviour? AddItem()
    {
        if (Create() is not { } item)
            return null;
        item.Transform.LocalScale = Vector3.One;
        return item.GetComponent<LuaBehaviour>();
    }

    /// <summary>Returns the behaviours of exactly <paramref name="len"/> items; existing items are kept.</summary>
    public LuaBehaviour?[] UpdateItems(int len)
    {
        var items = new LuaBehaviour?[len];
        // Create appends the new child, so it lands at index i. An entry is null when the prefab
        // does not load.
        for (int i = 0; i < len; i++)
            items[i] = (i < Transform.ChildCount ? Transform.GetChild(i).GameObject : Create())?.GetComponent<LuaBehaviour>();
        ListCells.DestroyFrom(Transform, len);
        return items;
    }

    GameObject? Create()
    {
        // After two failed loads the field stays null, so the next call tries again.
        if (prefabObj == null)
            prefabObj = Load() ?? Load();
        return prefabObj == null ? null : GameObject.Instantiate(prefabObj, Transform);
    }

    GameObject? Load() =>
        AssetLoader2.Instance?.loadUIObject(TemplatePath.Bundle(prefab), TemplatePath.Last(prefab), typeof(GameObject)) as GameObject;
}

using kq.city;
using kq.res;

/// <summary>One building of the city. It owns its model, its title and its script table.</summary>
[LuaHandle]
public class BuildBuilding
{
    /// <summary>The building's gid.</summary>
    public int ID { get; set; }
    public string ResName { get; set; } = "";
    public LuaTableRef? Lua { get; set; }
    public BuildBuildingCtrl? Ctrl { get; set; }
    public Transform? Body { get; private set; }
    public GameObject? TitileGo { get; private set; }

    /// <summary>Replaces the model; the old one returns to its pool with its title. The script is told in a later frame.</summary>
    public void SetBody(GameObject? obj)
    {
        if (obj != null && obj.Transform == Body)
            return;
        DisposeBody();
        if (obj == null)
            return;
        Body = obj.Transform;
        EngineObject.DestroyImmediate(obj.GetComponent<BuildBuildingCtrl>());
        obj.AddComponent<BuildBuildingCtrl>().SetParent(this);
        obj.SetActive(true);
        setLuaTransform();
    }

    public void setLuaTransform()
    {
        if (Lua == null || Body == null || BuildingRecallManager.Instance is not { } calls)
            return;
        calls.SetCheck = true;
        calls.SetRecallItem(ID, "SetTransform", Lua, Body);
    }

    /// <summary>Hangs a hidden title on the model.</summary>
    public void SetTitle(string path, int textOrder)
    {
        DisposeTitle();
        if (Body == null || PooledViews.Load(path) is not { } title)
            return;
        TitileGo = title;
        title.Name = "BuildingTitle";
        if (title.Transform.Find("FillSprite")?.GameObject.GetComponent<SpriteRenderer>() is { } bar)
        {
            bar.SharedMaterial ??= new Material(Shader.Find(SpriteFill.BarShader));
            AssetLoader2.Instance?.ReplaceShaderGo(bar.GameObject, "", SpriteFill.BarShader);
            bar.Material!.SetFloat("_Fill", 0);
        }
        // a pooled title may still show the second icon of its last building
        title.Transform.Find(BuildingTitles.OtherIconPart)?.GameObject.SetActive(false);
        title.SetActive(false);
        title.Transform.SetParent(Body, false);
        title.Transform.LocalPosition = Vector3.Zero;
        title.GetComponentInChildren<WorldText>(true)?.SortingOrder = textOrder;
    }

    /// <summary>Shows or hides the marker of a building site.</summary>
    public void setCreateAni(bool show) => BuildingModels.ShowSiteMarker(Body, show);

    public void PlayAttackAniLookAt(float x, float y) => Ctrl?.PlayAttackAniLookAt(x, y);

    public void setAttackTarget(IAimTarget? soldier) => Ctrl?.setAttackTarget(soldier);

    public void InvokePlayAttack(float time, float repeatTime) => Ctrl?.InvokePlayAttack(time, repeatTime);

    public void StopAllInvoke() => Ctrl?.StopAllInvoke();

    public void ClearBuildingRecall() => BuildingRecallManager.Instance?.ClearByIndex(ID);

    public void Dispose()
    {
        // only a building with a script has calls waiting; a tree has none, and its id may equal a building's gid
        if (Lua != null)
            ClearBuildingRecall();
        DisposeBody();
        Lua?.Dispose();
        Lua = null;
        Ctrl = null;
    }

    void DisposeBody()
    {
        DisposeTitle();
        if (Body is not { } body)
            return;
        Body = null;
        EngineObject.DestroyImmediate(Ctrl);
        Ctrl = null;
        GameObjectUtil.DisposeGameObject(body.GameObject);
    }

    void DisposeTitle()
    {
        GameObjectUtil.DisposeGameObject(TitileGo);
        TitileGo = null;
    }
}

namespace uiext;

/// <summary>Loads the one rage banner at the first request and keeps it for as long as the element that it stands on.</summary>
sealed class RageBannerHolder
{
    const string TEMPLATE = "effect/E_UI_nuqijineng";
    const int ORDERS_ABOVE_PANEL = 10;

    ModelUse banner;
    bool loading;

    /// <summary>The latest request while the template loads.</summary>
    Request? waiting;

    NuqiEffectCtrl? nq => banner.Model?.GetComponent<NuqiEffectCtrl>();

    public void Show(Request request, int layer)
    {
        if (nq is { } shown)
        {
            request.Item.Delete();
            shown.GameObject.SetActive(true);
            request.Fill(shown);
            return;
        }
        waiting?.Item.Delete();
        waiting = request;
        if (loading)
            return;
        loading = true;
        ModelManager.GetInst().LoadModel(TEMPLATE, layer, (answer, _) => OnSkillFlashLoaded(answer as GameObject));
    }

    /// <summary>Hides the banner of a hero. A banner that is closed before its template is there arrives hidden.</summary>
    public void Close(int heroId)
    {
        nq?.close(heroId);
        if (waiting?.HeroId == heroId)
            waiting = waiting with { IsClosed = true };
    }

    public void Clear()
    {
        waiting?.Item.Delete();
        waiting = null;
        banner.GiveBack();
        banner = default;
    }

    public static PanelEffect NewItem(uint id, GameObject target, Placement placement, LuaFunctionRef? onload) =>
        new(id, TEMPLATE, target, placement, onload);

    void OnSkillFlashLoaded(GameObject? copy)
    {
        var request = waiting;
        waiting = null;
        loading = false;
        if (request == null || request.Item.IsOrphan || copy?.GetComponent<NuqiEffectCtrl>() is not { } control)
        {
            GameObjectUtil.DisposeGameObject(copy);
            request?.Item.Delete();
            return;
        }
        var item = request.Item;
        banner = new ModelUse(copy);
        item.Place(copy);
        PanelSorting.SortAbove(copy, item.Target.Transform, ORDERS_ABOVE_PANEL);
        request.Fill(control);
        copy.SetActive(!request.IsClosed);
        item.OnLoad.Report(item.Target, copy);
        item.OnLoad?.Dispose();
    }

    public sealed record Request(PanelEffect Item, int HeroId, int SkillId, string HeroName, int UnitType, int SecondHeroId)
    {
        public bool IsClosed { get; init; }

        public void Fill(NuqiEffectCtrl banner) => banner.SetupHero(HeroId, SkillId, HeroName, UnitType, SecondHeroId);
    }
}

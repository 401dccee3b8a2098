namespace kq.siege;

/// <summary>The look of a fallen building: its parts "main" and "main_under" are drawn like the ground part "under".</summary>
static class Ruin
{
    const int FramesASecond = 16;

    public static void Dress(Transform model, int sortingOrder)
    {
        if (model.Find("main") is not { } main)
            return;
        if (model.Find("under")?.GameObject.GetComponent<SpriteRenderer>() is { } under)
        {
            Paint(main, under.SharedMaterial, sortingOrder);
            Paint(main.Find("main_under"), under.SharedMaterial, sortingOrder - 1);
        }
        main.GameObject.GetComponent<F2Animation>()?.PlayForward(0, 0, loop: false, yoyo: false, FramesASecond);
    }

    static void Paint(Transform? part, Material? material, int sortingOrder)
    {
        if (part?.GameObject.GetComponent<SpriteRenderer>() is not { } renderer)
            return;
        renderer.SharedMaterial = material;
        renderer.SortingOrder = sortingOrder;
    }
}

namespace rpg;

// Taps on the ground and on units.
public partial class RpgSceenController : IPointerClickHandler, IPointerDownHandler, IPointerUpHandler
{
    const string UnitName = "unit(Clone)";
    const float RepeatSeconds = 0.3f;

    /// <summary>The tap marker of 3D maps.</summary>
    GameObject? clickEffect;

    /// <summary>The pointer that is held down on the map; of several fingers the last one.</summary>
    PointerEventData? held;

    /// <summary>The time from which on the held pointer counts as the next tap.</summary>
    float nextRepeat;

    public void OnPointerClick(PointerEventData e) => Tap(e.Position, getRaycastAllObjNames(e));

    public void OnPointerDown(PointerEventData e)
    {
        held = e;
        nextRepeat = Time.Now + RepeatSeconds;
    }

    public void OnPointerUp(PointerEventData e)
    {
        if (ReferenceEquals(held, e))
            held = null;
    }

    /// <summary>All that lies under the event's pointer, topmost first.</summary>
    public List<HitResult> getRaycastAllObjNames(PointerEventData e)
    {
        var hits = new List<HitResult>();
        EventSystem.Current?.RaycastAll(e, hits);
        return hits;
    }

    /// <summary>Restarts the tap marker on a cell. Flat maps have none.</summary>
    public void showClickEffect(RpgMapNode? node)
    {
        if (node == null || clickEffect == null)
            return;
        clickEffect.Transform.LocalPosition = node.MapLayerPos with { Z = RpgUnitBase.DepthIn3D };
        clickEffect.SetActive(false);
        clickEffect.SetActive(true);
    }

    static RpgUnitBase? UnitOf(GameObject hit)
    {
        for (var above = hit.Transform; above != null; above = above.Parent)
            if (above.Name == UnitName)
                return above.GameObject.GetComponent<RpgUnitBase>();
        return null;
    }

    /// <summary>Repeats the tap while the pointer is held. The repeats steer the player, but trigger no units.</summary>
    void RepeatHeldTap()
    {
        if (held == null || Time.Now <= nextRepeat)
            return;
        nextRepeat = Time.Now + RepeatSeconds;
        Tap(held.Position, []);
    }

    void Tap(Vector2 screen, List<HitResult> hits)
    {
        if (MainUnit == null || canNode.Count == 0)
            return;
        var target = GroundUnder(screen);
        foreach (var hit in hits)
        {
            if (UnitOf(hit.GameObject) is not { } unit)
                continue;
            if (unit.doAI())
                return;
            target = unit.Transform.LocalPosition.AsVector2();
            var cell = checkInMapNode(target.Value);
            showClickEffect(cell);
            if (cell == null || MainUnitClickNpcLua is not { IsSet: true })
                continue;
            MainUnitClickNpcLua.Report(cell.gridX, cell.gridY);
            return;
        }
        if (CamUpdateMove && target != null)
            WalkPlayerTo(MainUnit, target.Value);
    }

    /// <summary>Returns the ground point under a screen point, in the map layer; null when a 3D map has no ground there.</summary>
    Vector2? GroundUnder(Vector2 screen)
    {
        if (!is3DScene)
            return InMapLayer(cam.ScreenToWorld(new Vector3(screen, 0)));
        if (Physics.Raycast((ModelCam ?? cam).ScreenToRay(screen), out var hit) && hit.GameObject!.Name is "BgTouch" or "PanelTouch")
            return get3DTouchToGridPos(MapLayer.InverseTransformPoint(hit.Point)).AsVector2();
        return null;
    }

    Vector2 InMapLayer(Vector3 world) => MapLayer.InverseTransformPoint(world).AsVector2();

    void WalkPlayerTo(RpgUnitBase player, Vector2 target)
    {
        // only a warning: the camera may show more than the map
        if (checkInMapNode(target) is not { } cell)
        {
            LoggerHelper.Warning($"the tap at {target} lies in no cell of the exploration map");
            return;
        }
        if (luaMapRoot?.ReadInt("collecting") == 1)
            StopCollectLua.Report();
        var current = PathStart(player, InMapLayer(player.Transform.Position));
        if (MainUnitClickLua != null && findPathPoint(target, current) != null)
            MainUnitClickLua.Report();
        WalkToNode(player, target, current, null);
        showClickEffect(cell);
    }

    /// <summary>Creates the tap marker as a copy of the interface's tap effect, which is sized in pixels.</summary>
    void MakeClickEffect()
    {
        if (clickEffect != null || TouchPos.effectGameObject == null)
            return;
        clickEffect = GameObject.Instantiate(TouchPos.effectGameObject, MapLayer);
        clickEffect.SetActive(false);
        clickEffect.Name = "WldClick";
        clickEffect.Transform.LocalEulerAngles = new Vector3(-180, 0, 0);
        clickEffect.Transform.LocalScale = new Vector3(1 / RpgMapTools.PixelsPerUnit);
        clickEffect.Transform.GetChild(0).LocalPosition = Vector3.Zero;
        Layers.SetTree(clickEffect, Layers.SlgEvent);
    }
}

/*
 * Answers which elements and colliders lie under a screen point, adding to the caller's list
 * without clearing it. For elements, the canvas parts of all trees are gathered as layers and
 * sorted from the top, then each layer's items are walked backwards. An item counts when the ray
 * through the point crosses its rectangle and nothing on the way up its ancestors refuses the hit.
 * Colliders are looked for through physics, camera by camera from the end of the camera list.
 */
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Finds what lies at a screen point, topmost first.</summary>
static class HitTest
{
    /// <summary>Adds the elements at the point, from all canvases that take input or from only one.</summary>
    public static void Elements(Vector2 screen, List<HitResult> into, GraphicRaycaster? only = null)
    {
        var canvases = Scratch<Layer>.Rent();
        foreach (var tree in CanvasFrame.Trees)
        {
            // The second test goes by the engine's equality, under which a destroyed camera counts
            // as none.
            var camera = tree.Root.EventCamera is { } c && c != null ? c : null;
            // Without a camera only an overlay canvas can be hit, since there is nothing to cast a
            // ray from.
            if (camera is { IsActive: false } || (camera is null && !tree.Root.IsOverlay))
                continue;
            // The running count records the gathering order, which later breaks ties in the sort.
            foreach (var part in tree.Parts)
                canvases.Add(new(part, camera, canvases.Count));
        }
        canvases.Sort(Layer.TopFirst);
        var onlyCanvas = only?.GetComponent<Canvas>();
        foreach (var layer in canvases)
            Elements(layer, screen, into, onlyCanvas);
        Scratch<Layer>.Return(canvases);
    }

    /// <summary>
    /// Adds the colliders seen by cameras with a <see cref="ColliderRaycaster"/>: by camera from the top, then by distance.
    /// </summary>
    public static void Colliders(Vector2 screen, List<HitResult> into)
    {
        for (int i = Camera.All.Count - 1; i >= 0; i--)
        {
            var camera = Camera.All[i];
            if (camera.GetComponent<ColliderRaycaster>() is not { IsActive: true } tester)
                continue;
            // A collider's layer must be in both masks, so what the camera does not show cannot be
            // hit through it.
            var hits = Physics.RaycastAll(camera.ScreenToRay(screen), float.PositiveInfinity, tester.Mask & camera.CullingMask);
            // Sorted per camera, so a near hit of a lower camera still comes after all hits of a
            // higher one.
            Array.Sort(hits, static (a, b) => a.Distance.CompareTo(b.Distance));
            foreach (var hit in hits)
                if (hit.GameObject is { } found)
                    into.Add(new(found, hit.Point, hit.Distance, camera));
        }
    }

    /// <summary>Finds only the nearest collider, of the topmost camera that hits one.</summary>
    public static bool Collider(Vector2 screen, out HitResult result)
    {
        for (int i = Camera.All.Count - 1; i >= 0; i--)
        {
            var camera = Camera.All[i];
            if (camera.GetComponent<ColliderRaycaster>() is not { IsActive: true } tester)
                continue;
            // A miss passes the point on to the next camera below.
            if (!Physics.Raycast(camera.ScreenToRay(screen), out var hit, float.PositiveInfinity, tester.Mask & camera.CullingMask))
                continue;
            result = new(hit.GameObject!, hit.Point, hit.Distance, camera);
            return true;
        }
        result = default;
        return false;
    }

    readonly record struct Layer(CanvasPart Part, Camera? Camera, int Index)
    {
        /// <summary>
        /// Overlays come before camera canvases, then the greater camera depth, sorting layer and
        /// sorting order win. On a full tie the part gathered later is on top; List.Sort is not
        /// stable, so this needs the index.
        /// </summary>
        public static readonly Comparison<Layer> TopFirst = static (a, b) =>
        {
            if ((a.Camera is null) != (b.Camera is null))
                return a.Camera is null ? -1 : 1;
            int order = a.Camera is null ? 0 : b.Camera!.Depth.CompareTo(a.Camera.Depth);
            if (order == 0)
                order = b.Part.Canvas.SortingLayer.CompareTo(a.Part.Canvas.SortingLayer);
            if (order == 0)
                order = b.Part.Canvas.SortingOrder.CompareTo(a.Part.Canvas.SortingOrder);
            return order != 0 ? order : b.Index.CompareTo(a.Index);
        };
    }

    static void Elements(in Layer layer, Vector2 screen, List<HitResult> into, Canvas? only)
    {
        var camera = layer.Camera;
        // Overlay elements are tested in screen coordinates, by a ray from the point straight
        // along Z.
        var ray = camera is null ? new Ray(new(screen, 0), Vector3.UnitZ) : camera.ScreenToRay(screen);
        // The span looks directly into the list, which must not grow or shrink during the loop.
        var items = CollectionsMarshal.AsSpan(layer.Part.Items);
        // Backwards, because later items lie above earlier ones.
        for (int i = items.Length - 1; i >= 0; i--)
        {
            ref readonly var item = ref items[i];
            if (item.Step != CanvasStep.Graphic || !item.TakesInput)
                continue;
            var graphic = (Graphic)item.Target;
            // The cheap tests and the rectangle come first; the walk through the ancestors is left
            // for elements that are really under the point.
            if (!graphic.RaycastTarget || !graphic.IsActive || !Crosses(graphic.Rect, ray, camera is null, out float distance))
                continue;
            if ((only is not null && !ReferenceEquals(graphic.Canvas, only)) || !Passes(graphic, screen, camera))
                continue;
            into.Add(new(graphic.GameObject, ray.At(distance), distance, camera));
        }
    }

    /// <summary>Returns whether a ray meets the plane of a rectangle inside the rectangle, and gives the distance.</summary>
    static bool Crosses(RectTransform rect, in Ray ray, bool overlay, out float distance)
    {
        // The first two rows are the rectangle's local axes in world space, with their scale.
        var m = rect.LocalToWorld;
        Vector3 x = new(m.M11, m.M12, m.M13);
        Vector3 y = new(m.M21, m.M22, m.M23);
        Vector3 normal = Vector3.Cross(x, y);
        float slope = Vector3.Dot(normal, ray.Direction);
        float square = normal.LengthSquared();
        distance = 0;
        // A rectangle scaled to nothing has no normal, and a ray parallel to the plane never meets
        // it; both would divide by zero.
        if (square == 0 || slope == 0)
            return false;
        distance = Vector3.Dot(normal, m.Translation - ray.Origin) / slope;
        // Behind a camera nothing is hit, but an overlay element at Z -5 has distance -5 and still
        // counts.
        if (distance < 0 && !overlay)
            return false;
        var p = ray.At(distance) - m.Translation;
        // Solves p = u·x + v·y for the local point, even with skewed axes. With x = (2,0,0), y =
        // (0,2,0) and p = (6,2,0), the normal is (0,0,4) and square 16, giving u = 12·4/16 = 3 and
        // v = 4·4/16 = 1.
        return rect.Rect.Contains(
            new(Vector3.Dot(Vector3.Cross(p, y), normal) / square, Vector3.Dot(Vector3.Cross(x, p), normal) / square)
        );
    }

    /// <summary>Whether no hit filter, mask or group refuses the hit, up to the canvas that has its own sorting order.</summary>
    static bool Passes(Graphic graphic, Vector2 screen, Camera? camera)
    {
        for (Transform? t = graphic.Transform; t is not null; t = t.Parent)
        {
            bool last = false;
            foreach (var c in t.GameObject.Components)
            {
                if (!c.IsActive)
                    continue;
                // Only noted here, so that the remaining components of this object are still asked
                // before the walk ends.
                if (c is Canvas { OverrideSorting: true })
                    last = true;
                if (c is CanvasGroup { BlocksRaycasts: false })
                    return false;
                // Graphics are filters themselves, so the element and any graphic above it are
                // asked too.
                if (c is IHitFilter filter && !IsValid(filter, screen, camera))
                    return false;
            }
            if (last)
                break;
        }
        return true;
    }

    static bool IsValid(IHitFilter filter, Vector2 screen, Camera? camera)
    {
        try
        {
            return filter.IsHitValid(screen, camera);
        }
        catch (Exception e)
        {
            // A filter that throws is reported and counts as a refusal, and the search goes on
            // with the other elements.
            Failures.Report((Component)filter, "hit test", e);
            return false;
        }
    }
}

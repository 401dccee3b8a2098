using kq.res;
using kq.ui.component;

namespace kq.ui.ext;

/// <summary>Hands a slot to each model picture. Slots stand so far apart that no camera sees its neighbour's models.</summary>
[LuaVisible("ModelImageManager")]
public sealed class ModelImageManager
{
    public const int gap = 1500;
    public const int rowcount = 20;

    public static Vector3 basePos;

    static ModelImageManager? _instance;

    readonly Dictionary<string, GameObject> templateCache = [];

    /// <summary>The slots by their numbers; null at a free number.</summary>
    readonly List<Slot?> slots = [];
    Transform? _root;

    ModelImageManager() { }

    public static ModelImageManager instance => _instance ??= new();

    /// <summary>The parent of all slots.</summary>
    public Transform root
    {
        get
        {
            if (_root != null)
                return _root;
            _root = new GameObject("modeImageRoot").Transform;
            GameObject.DontDestroyOnLoad(_root.GameObject);
            _root.Position = basePos;
            return _root;
        }
    }

    /// <summary>Returns the image's slot, making one when there is none; null when the slot's template is missing.</summary>
    public ModelRoot? add(ModelImage mi)
    {
        int number = NumberOf(mi);
        if (number >= 0 && slots[number]!.Root != null)
            return slots[number]!.Root;
        if (number >= 0)
            slots[number] = null;
        if (TemplateOf(mi.rootTemplate) is not { } template)
            return null;
        var slot = GameObject.Instantiate(template).GetComponent<ModelRoot>()!;
        slot.Owner = mi;
        slot.Transform.SetParent(root, false);
        slot.Transform.LocalPosition = TakeNumber(new Slot(mi, slot));
        return slot;
    }

    /// <summary>Ends the image's slot. All pooled objects in it go back to their pool.</summary>
    public void remove(ModelImage mi)
    {
        int number = NumberOf(mi);
        if (number < 0)
            return;
        var slot = slots[number]!.Root;
        slots[number] = null;
        mi.LeaveSlot();
        if (slot == null)
            return;
        slot.removeRenderTexture();
        slot.GameObject.BroadcastMessage(nameof(PoolGameObject.DoDispose));
        EngineObject.Destroy(slot.GameObject);
    }

    internal static void Reset()
    {
        if (_instance is { } manager)
        {
            foreach (var slot in manager.slots.OfType<Slot>().ToList())
                slot.Image.DestroyModelImage();
            EngineObject.Destroy(manager._root?.GameObject);
        }
        _instance = null;
        basePos = Vector3.Zero;
    }

    int NumberOf(ModelImage image) => slots.FindIndex(slot => ReferenceEquals(slot?.Image, image));

    /// <summary>
    /// Gives the slot a number and returns its position. A new number extends the first row; a reused number is placed on a grid with
    /// <see cref="rowcount"/> slots in a row.
    /// </summary>
    Vector3 TakeNumber(Slot slot)
    {
        int number = slots.IndexOf(null);
        if (number < 0)
        {
            slots.Add(slot);
            return new((slots.Count - 1) * gap, 0, 0);
        }
        slots[number] = slot;
        return new(number % rowcount * gap, number / rowcount * gap, 0);
    }

    GameObject? TemplateOf(string path)
    {
        if (templateCache.TryGetValue(path, out var cached) && cached != null)
            return cached;
        string bundle = path.ToLowerInvariant() + ".vaskel";
        if (
            AssetLoader2.Instance is { } assets
            && assets.CheckInUI(bundle)
            && assets.loadUIObject(bundle, TemplatePath.Last(path), typeof(GameObject)) is GameObject template
            && template.GetComponent<ModelRoot>() != null
        )
            return templateCache[path] = template;
        LoggerHelper.Error("load prefab error:" + bundle);
        return null;
    }

    sealed record Slot(ModelImage Image, ModelRoot Root);
}

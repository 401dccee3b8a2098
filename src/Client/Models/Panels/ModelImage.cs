using System.Globalization;
using kq.ui.component;
using uiext;

namespace kq.ui.ext;

/// <summary>
/// A live model in a panel. The model stands in a slot of its own, whose picture the raw image beside this component shows. The latest
/// request replaces all before it, unless <see cref="reuse"/> is on. This file makes and releases the slot; the requests are in
/// ModelImage.Requests.cs.
/// </summary>
[LuaVisible("ModelImage")]
public sealed partial class ModelImage : Component
{
    /// <summary>The path of the slot's template.</summary>
    [Authored]
    public string rootTemplate = "";

    /// <summary>True lets models pile up: none is given back for a new one.</summary>
    [Authored]
    public bool reuse;

    /// <summary>
    /// The animated models that were loaded. A model that was replaced keeps its index, and may have another owner by now.
    /// </summary>
    public List<GameObject?> modelList = [];

    /// <summary>Objects that scripts hand over, to be disposed with the image.</summary>
    public List<GameObject?> unparentmodellist = [];

    ModelRoot? mr;
    SubModelImage? subImg;
    Light[]? lights;
    Placement placement = Placement.Neutral;
    ModelUse model;
    ModelUse horse;

    /// <summary>The model or horse that was loaded last.</summary>
    ModelUse animated;

    /// <summary>The element's height at which an orthographic picture has the template's size; 0 leaves the projection alone.</summary>
    int origRttSize;
    float cameraScale = 1;
    float origOrthoSize = 5;

    /// <summary>The callback for each animated model that is shown; gets the model's transform and path.</summary>
    public LuaFunctionRef? onload
    {
        get;
        set => Held.Replace(ref field, value);
    }

    /// <summary>The callback for a rider's horse; gets the horse's object, and a list of the horse's name and the rider's rig.</summary>
    public LuaFunctionRef? onload2
    {
        get;
        set => Held.Replace(ref field, value);
    }

    public Transform? _target
    {
        get => model.Model?.Transform;
        set => model = UseOf(value);
    }

    public Transform? _horsetarget
    {
        get => horse.Model?.Transform;
        set => horse = UseOf(value);
    }

    public GameObject? target
    {
        get => model.Model;
        set => _target = value?.Transform;
    }

    public Vector3 pos
    {
        get => Current.Position;
        set
        {
            placement = placement with { Position = value };
            _target?.LocalPosition = value;
        }
    }

    public Vector3 scale
    {
        get => Current.Scale;
        set
        {
            placement = placement with { Scale = value };
            _target?.LocalScale = value;
        }
    }

    public Quaternion rot
    {
        get => Current.Rotation;
        set
        {
            placement = placement with { Rotation = value };
            _target?.LocalRotation = value;
        }
    }

    public ModelRoot? GetModelRoot() => mr != null ? mr : null;

    /// <summary>Shows an effect inside the picture, over a panel element, in place of the effect that the element has.</summary>
    /// <param name="onload">Gets the target, the effect's object and <paramref name="prefabId"/>.</param>
    public void ShowSub(
        string prefab,
        GameObject target,
        Vector3 offset,
        Vector3 scale,
        Quaternion rot,
        LuaFunctionRef? onload,
        string? prefabId
    )
    {
        if (subImg == null)
            CreateStub();
        if (mr != null && subImg != null)
            subImg.Add(prefab, target, mr.camera, offset, scale, rot, onload, prefabId);
        else
            onload?.Dispose();
    }

    /// <summary>Makes the slot, and removes the effects of <see cref="ShowSub"/>.</summary>
    public void CreateStub()
    {
        if (EnsureSlot() is not { } slot)
            return;
        subImg?.Clear();
        var corner = Element.TransformPoint(new Vector3(Element.Rect.Position, 0));
        subImg = new SubModelImage(slot.cont!, slot.GameObject.Layer, corner, Element);
    }

    public void SetCamera(Vector3 pos, Quaternion rot)
    {
        SlotCamera?.Transform.LocalPosition = pos;
        SlotCamera?.Transform.LocalRotation = rot;
    }

    public void SetCameraFieldofView(string distance) => SlotCamera?.FieldOfView = float.Parse(distance, CultureInfo.InvariantCulture);

    /// <summary>Sets a flag in the animator of the model or horse that was loaded last.</summary>
    public void SetAnimator(string bo) => animated.Model?.GetComponent<Animator>()?.SetBool(bo, true);

    /// <summary>Switches the slot on or off.</summary>
    public void SetActive(bool b) => GetModelRoot()?.GameObject.SetActive(b);

    /// <summary>Sets the picture's brightness; 1 is the normal brightness.</summary>
    public void SetImageLight(float f) => GetModelRoot()?.rawImage?.Material?.SetFloat("_Light", f);

    /// <summary>Gives back the models of <see cref="modelList"/> that still stand in the slot, and empties the list.</summary>
    public void cleanModel()
    {
        var listed = modelList;
        modelList = [];
        listed.ForEach(GiveBackIfHere);
    }

    public void cleanUnparentModel()
    {
        var listed = unparentmodellist;
        unparentmodellist = [];
        listed.ForEach(GameObjectUtil.DisposeGameObject);
    }

    /// <param name="index">An index into <see cref="modelList"/>.</param>
    public void OnDestroyModel(int index)
    {
        if (index < 0 || index >= modelList.Count)
            return;
        GiveBackIfHere(modelList[index]);
        modelList.RemoveAt(index);
    }

    public void OnDestroyAllModel()
    {
        cleanModel();
        SetLight(false);
    }

    /// <summary>Forgets the model, which stays in the slot.</summary>
    public void ClearTarget() => model = default;

    /// <summary>
    /// Forgets the models, which stay in the slot, and releases <see cref="onload"/>; <see cref="onload2"/> serves the next horse too.
    /// </summary>
    public void Dispose()
    {
        model = horse = animated = default;
        modelList.Clear();
        cleanUnparentModel();
        onload = null;
    }

    /// <summary>Destroys the slot with everything in it. The next request makes a new slot.</summary>
    public void DestroyModelImage()
    {
        ModelImageManager.instance.remove(this);
        modelList = [];
        model = default;
        wanted = null;
    }

    /// <summary>Lets go of the slot and the models. Called by the manager before it destroys the slot.</summary>
    internal void LeaveSlot()
    {
        Dispose();
        subImg?.Clear();
        subImg = null;
        mr = null;
    }

    /// <summary>Gives up all that the image holds, for an element that is gone.</summary>
    internal void End()
    {
        if (mr is not null)
            ModelImageManager.instance.remove(this);
        Dispose();
        onload2 = null;
    }

    /// <summary>Sets the view of a picture without perspective, whose models keep their size on the screen whatever the element's height.</summary>
    internal void FrameFlat()
    {
        if (origRttSize <= 0 || SlotCamera is not { } camera)
            return;
        camera.Orthographic = true;
        camera.OrthographicSize = origOrthoSize * Math.Max(Element.Size.Y, 1) / origRttSize / cameraScale;
    }

    protected override void OnRectChanged()
    {
        if (mr != null)
            mr.OnElementResized();
    }

    protected override void OnDestroyed() => End();

    RectTransform Element => GameObject.Rect!;
    protected override bool NeedsRect => true;
    Camera? SlotCamera => mr != null && mr.camera != null ? mr.camera : null;
    Placement Current => _target is { } shown ? Placement.Of(shown) : placement;
    Light[] Lights => lights ??= GetComponentsInChildren<Light>(includeInactive: true);

    static ModelUse UseOf(Transform? shown) => shown != null ? new(shown.GameObject) : default;

    ModelRoot? EnsureSlot()
    {
        if (mr == null && !MakeSlot())
            return null;
        FrameFlat();
        return mr;
    }

    bool MakeSlot()
    {
        mr = ModelImageManager.instance.add(this);
        if (mr == null)
            return false;
        var picture = GameObject.GetOrAdd<RawImage>();
        (mr.width, mr.height) = ModelRoot.SizeOf(picture);
        mr.SetTexture(picture);
        origOrthoSize = SlotCamera?.OrthographicSize ?? origOrthoSize;
        foreach (var light in Lights)
            light.ShineInto(mr.GetComponent<LightRoom>());
        return true;
    }

    void SetLight(bool on)
    {
        foreach (var light in Lights)
            light.GameObject.SetActive(on);
    }

    void GiveBackIfHere(GameObject? listed)
    {
        if (listed != null && mr != null && listed.Transform.IsChildOf(mr.Transform))
            GameObjectUtil.DisposeGameObject(listed);
    }
}

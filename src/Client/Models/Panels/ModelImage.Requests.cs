using System.Diagnostics.CodeAnalysis;

namespace kq.ui.ext;

// What scripts ask to be shown, and the models' arrival.
public sealed partial class ModelImage
{
    const string PBR_MARK = "_pbr";

    /// <summary>The latest request; null once its load has failed, so that the same model can be asked for again.</summary>
    Request? wanted;

    public void Show(string? prefab) => Show2(prefab, Vector3.Zero, Vector3.One, Quaternion.Identity);

    public void ShowModelByReuse(string? prefab, bool reuse)
    {
        this.reuse = reuse;
        Show(prefab);
    }

    /// <summary>Shows an effect without perspective, at a size on the screen that does not depend on the element's height.</summary>
    public void ShowFx(string? prefab, int origSize, float scale, Vector3 pos)
    {
        origRttSize = origSize;
        cameraScale = scale;
        Show2(prefab, pos, Vector3.One, Quaternion.Identity);
    }

    /// <summary>Shows a model at the scale of its table row, anew if it is shown already. An empty path only clears the picture.</summary>
    public void Show2(string? prefab, Vector3 pos, Vector3 scale, Quaternion rot)
    {
        prefab ??= "";
        LoggerHelper.Debug($"Show2 step1{prefab}");
        SetLight(true);
        placement = new Placement(pos, scale, rot).WithTableScale(prefab);
        if (EnsureSlot() is not { } slot)
            return;
        slot.isPbrModel = prefab.Contains(PBR_MARK);
        placement.ApplyTo(_target);
        if (Replace(new Request(prefab), clearList: prefab != wanted?.Prefab) is not { } request)
            return;
        LoggerHelper.Debug($"Show2 step2{prefab}");
        LoadModel(prefab, copy => OnLoad(request, copy));
    }

    /// <summary>
    /// Shows a model without the table's scale and leaves the lights alone. The model that is shown already is only moved.
    /// </summary>
    /// <param name="panel">Not used.</param>
    public void ShowAndLight(string? panel, string? prefab, Vector3 pos, Vector3 scale, Quaternion rot) =>
        ShowOrMove("", prefab ?? "", new(pos, scale, rot), clearList: false);

    /// <summary>Shows a horse, by its name, like <see cref="ShowAndLight"/>.</summary>
    public void ShowHorse2(string? prefab, Vector3 pos, Vector3 scale, Quaternion rot) =>
        ShowOrMove("horse/", prefab ?? "", new(pos, scale, rot), clearList: true);

    /// <summary>Shows a rider, by its path, on a horse, by its name. The pair that is shown already stays as it is.</summary>
    public void ShowModelHasHorse(string? role, string? horse, Vector3 pos, Vector3 scale, Quaternion rot)
    {
        var pair = new Request(role ?? "", horse ?? "");
        LoggerHelper.Debug($"ShowModelHasHorse step1{role} horse:{horse}");
        SetLight(true);
        placement = new Placement(pos, scale, rot).WithTableScale(pair.Prefab);
        if (EnsureSlot() is not { } slot)
            return;
        slot.isPbrModel = pair.Prefab.Contains(PBR_MARK);
        if (IsAskedAgain(pair) || Replace(pair, clearList: pair.Prefab != wanted?.Prefab || _horsetarget != null) == null)
            return;
        LoggerHelper.Debug($"ShowModelHasHorse step2{role}");
        LoadModel(pair.Prefab, copy => OnRoleLoad(pair, copy));
    }

    void ShowOrMove(string folder, string prefab, Placement place, bool clearList)
    {
        placement = place;
        if (EnsureSlot() == null)
            return;
        var request = new Request(prefab);
        if (IsAskedAgain(request))
            placement.ApplyTo(_target);
        else if (Replace(request, clearList) != null)
            LoadModel(folder + prefab, copy => OnLoad(request, copy));
    }

    /// <summary>
    /// Returns whether the same model is shown or on its way. A model that a script has given back since has to be loaded again.
    /// </summary>
    bool IsAskedAgain(Request request) =>
        !reuse && wanted is { WasGivenBack: false } && wanted.Prefab == request.Prefab && wanted.Horse == request.Horse;

    /// <summary>Gives back what is shown, and returns the request if it has something to load.</summary>
    Request? Replace(Request request, bool clearList)
    {
        if (!reuse)
        {
            if (clearList && _target != null)
                cleanModel();
            model.GiveBack();
            horse.GiveBack();
            model = horse = default;
        }
        wanted = request;
        return request.Prefab != "" ? request : null;
    }

    void LoadModel(string path, Action<GameObject?> arrived) =>
        ModelManager.GetInst().LoadModel(path, mr!.GameObject.Layer, (copy, _) => arrived(copy as GameObject));

    void OnLoad(Request request, GameObject? copy)
    {
        if (!Accept(request, copy, placement))
            return;
        request.Shown = model = animated = new ModelUse(copy);
        if (Enlist(copy))
            onload.Report(copy.Transform, request.Prefab);
    }

    void OnRoleLoad(Request request, GameObject? rider)
    {
        // the rider has scale zero until its horse carries it
        if (!Accept(request, rider, Placement.Neutral with { Scale = Vector3.Zero }))
            return;
        rider.GetComponent<BindPoint>()?.qimaIdle();
        request.Shown = model = animated = new ModelUse(rider);
        if (rider.GetComponent<Animator>() == null)
            return;
        LoadModel("horse/" + request.Horse, copy => OnLoadHorse(request, copy));
        // a pooled horse has arrived by now, and its callback may have asked for something else
        if (!request.WasGivenBack && Enlist(rider))
            onload.Report(rider.Transform, request.Prefab);
    }

    void OnLoadHorse(Request request, GameObject? mount)
    {
        if (!Accept(request, mount, placement))
            return;
        var rider = request.Shown?.Model?.GetComponent<BindPoint>();
        if (rider != null && mount.GetComponent<BindPoint_horse>()?.role_point is { } saddle)
            rider.Transform.AttachTo(saddle.Transform);
        horse = animated = new ModelUse(mount);
        if (Enlist(mount))
            onload2.Report(mount, new object?[] { request.Horse, rider });
    }

    /// <summary>Puts a loaded model into the slot and returns true, or gives the model back when it comes too late.</summary>
    bool Accept(Request request, [NotNullWhen(true)] GameObject? copy, Placement place)
    {
        if (copy == null)
        {
            if (request == wanted)
                wanted = null;
            return false;
        }
        if (request != wanted && !reuse)
            LoggerHelper.Debug($"onLoad param[0]:{request.Prefab}  _prefab:{wanted?.Prefab}");
        else if (mr == null || mr.cont == null)
            LoggerHelper.Error("Load Model Not Find Parent!!!!!!!!!!!");
        else
        {
            place.PutUnder(mr.cont, copy);
            return true;
        }
        GameObjectUtil.DisposeGameObject(copy);
        return false;
    }

    /// <summary>Starts the model's animator and lists it. A model without one is neither listed nor reported to the scripts.</summary>
    bool Enlist(GameObject copy)
    {
        if (copy.GetComponent<Animator>() is not { } animator)
            return false;
        animator.Enabled = true;
        modelList.Add(copy);
        return true;
    }

    /// <summary>One call of a show operation. Answers are matched to it by identity, since two calls may name the same model.</summary>
    sealed class Request(string prefab, string? horse = null)
    {
        public string Prefab => prefab;
        public string? Horse => horse;

        /// <summary>The model, once it has arrived.</summary>
        public ModelUse? Shown { get; set; }

        public bool WasGivenBack => Shown is { IsOver: true };
    }
}

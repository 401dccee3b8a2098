/// <summary>The scripts' way to the create-role scene: shows the model of one role at a time, with or without the camera move.</summary>
[LuaVisible("CreateRoleUtil")]
public static class CreateRoleUtil
{
    /// <summary>A camera that is kept for scripts; nothing here reads it.</summary>
    public static Camera? createcamera;
    public static LuaFunctionRef? onFinish;
    public static LuaFunctionRef? onBackFinish;

    /// <summary>The models that were loaded so far, by role.</summary>
    public static Dictionary<string, GameObject> rolelist = [];

    static CreateRoleController? controller;
    static CreateRoleController2? controller2;

    /// <summary>The role that is to be seen, also when its model comes later; null while the list is up.</summary>
    static string? selected;

    public static CreateRoleController? Controller => controller != null ? controller : controller = OnAnyCamera<CreateRoleController>();

    public static CreateRoleController2? Controller2 =>
        controller2 != null ? controller2 : controller2 = OnAnyCamera<CreateRoleController2>();

    public static Transform? roleRoot() => Controller2?.Roleroot;

    /// <summary>Presents a role with the camera move. The position counts only when its model is new.</summary>
    public static void ShowRole(string role, Vector3 position, LuaFunctionRef? onfinish)
    {
        if (RequiredController(nameof(ShowRole)) is not { } stage)
            return;
        Held.Replace(ref onFinish, onfinish);
        stage.PlayCameraAni(OnShown, [role, position]);
        stage.xuyingObj?.SetActive(false);
        Select(role, position, stage.Roleroot);
    }

    /// <summary>Shows a role under the second root, without any move.</summary>
    public static void ShowRoleNew(string role, Vector3 position)
    {
        if (Controller2 is { } second)
            Select(role, position, second.Roleroot);
        else
            LoggerHelper.Error($"{nameof(ShowRoleNew)}: no camera has a {nameof(CreateRoleController2)}");
    }

    public static void ReturnList(LuaFunctionRef? onfinish)
    {
        if (RequiredController(nameof(ReturnList)) is not { } stage)
            return;
        Held.Replace(ref onBackFinish, onfinish);
        stage.PlayBackCameraAni(OnReturned);
        ShowOnly(null);
    }

    internal static void Reset()
    {
        Held.Replace(ref onFinish, null);
        Held.Replace(ref onBackFinish, null);
        rolelist = [];
        createcamera = null;
        controller = null;
        controller2 = null;
        selected = null;
    }

    static T? OnAnyCamera<T>()
        where T : Component => Camera.All.Select(camera => camera.GetComponent<T>()).FirstOrDefault(found => found != null);

    static CreateRoleController? RequiredController(string operation)
    {
        if (Controller == null)
            LoggerHelper.Error($"{operation}: no camera has a {nameof(CreateRoleController)}");
        return Controller;
    }

    static void OnShown(object?[]? parameters)
    {
        LoggerHelper.Debug($"anifinish");
        onFinish.Report();
    }

    static void OnReturned(object?[]? parameters)
    {
        Controller?.xuyingObj?.SetActive(true);
        LoggerHelper.Debug($"backfinish");
        onBackFinish.Report();
    }

    static void Select(string role, Vector3 position, Transform? root)
    {
        ShowOnly(role);
        if (!rolelist.ContainsKey(role))
            ModelManager
                .GetInst()
                .LoadModel("role/" + role, Layers.Default, (model, _) => OnModel(model as GameObject, role, position, root));
    }

    static void ShowOnly(string? role)
    {
        selected = role;
        foreach (var (name, model) in rolelist.ToArray())
        {
            if (model == null)
                rolelist.Remove(name); // the model was destroyed with an earlier scene
            else
                model.SetActive(name == role);
        }
    }

    static void OnModel(GameObject? model, string role, Vector3 position, Transform? root)
    {
        if (model == null)
            return;
        if (root == null || !rolelist.TryAdd(role, model))
        {
            GameObjectUtil.DisposeGameObject(model);
            return;
        }
        model.Transform.AttachTo(root);
        model.Transform.LocalPosition = position;
        model.SetActive(role == selected);
    }
}

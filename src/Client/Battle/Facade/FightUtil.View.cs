using kq.res;

namespace kq.BattleScene;

// What is shown around the units: widgets, effects, camera, texts, loot, and the showcase of a skill.
public static partial class FightUtil
{
    const int TOTAL_DAMAGE_FONT = 41;

    static SkillShowcase? showcase;

    /// <summary>True while a skill showcase is being loaded or shown.</summary>
    public static bool createModel => showcase is { IsOver: false };
    public static GameObject? showSceneGo => showcase?.Stage;

    // head widgets

    /// <summary>Toggles the name tip of one hero and closes those of the others.</summary>
    public static void OnShowBloodNameTips(uint unitID) =>
        OnScene(scene =>
        {
            foreach (var (id, role) in scene.allRoles)
                role.OnShowBloodNameTips(id == unitID);
        });

    public static void SetUnitMpEffect(uint unitID, int param) => Guard(() => RequireRole(unitID).SetUnitMpEffect(param));

    public static void SetUnitHpMpHideOrGray(uint unitID, int type) => Guard(() => RequireRole(unitID).SetHpMpHideOrGray(type));

    public static void ShowSuperSkillBar(float unitID, float remaining, float total) =>
        OnScene(scene => scene.onShowSuperSkillBar(unitID, remaining, total));

    public static void ShowChatText(uint unitID, string text) => GetRole(unitID)?.ShowChatText(text);

    public static void SetChatShow(uint unitID, bool show) => GetRole(unitID)?.SetChatShow(show);

    // effects

    /// <summary>
    /// Plays an effect on the hero's bone that the effect's row names. While the hero has no model, the effect plays at (x, y), given in
    /// thousandths of a world unit.
    /// </summary>
    public static void PlayEffect(string effectID, uint targetID, int ownID, float x, float y, float liveTime, float delay) =>
        Guard(() =>
        {
            var row =
                ConfigAsset.Instance.GetById<EffectConfig>(effectID) ?? throw new KeyNotFoundException("effect not found:" + effectID);
            var bone = RequireRole(targetID).GetBone(row.bind);
            var position = new Vector3(x / 1000, 0, y / 1000);
            EffectManager.GetInst().CreateEffect(effectID, bone, position, default, ownID, liveTime, delay, layer: Layers.Default);
        });

    /// <summary>Draws a unit below the darkening (true) or above it, and darkens or clears the field.</summary>
    public static void BattleToGray(uint unitID, bool gray) =>
        OnScene(
            scene =>
            {
                scene.GetRoleById(unitID)?.ToGray(gray);
                scene.GetUnitById(unitID)?.ToGray(gray);
                Field?.openGray(gray);
            },
            "ToGray"
        );

    public static void BattleForceToGray(bool gray) => Field?.ForceToGray(gray);

    /// <summary>One hero presents a skill on a stage below <paramref name="parent"/>. Ignored while another showcase runs.</summary>
    /// <param name="onEnd">Also called when the stage or the hero cannot be loaded.</param>
    public static void OnSkillShowScene(
        string roleModel,
        int skillId,
        Vector3 pos,
        Transform? parent,
        LuaFunctionRef? onLoaded,
        LuaFunctionRef? onEnd
    )
    {
        if (createModel)
        {
            onLoaded?.Dispose();
            onEnd?.Dispose();
            return;
        }
        showcase = new SkillShowcase(ScriptCallback.Once(onLoaded), ScriptCallback.Once(onEnd));
        showcase.Start(roleModel, skillId, pos, parent);
    }

    // camera

    public static void shakeCamera() => OnScene(scene => scene.cameraCtrl?.shakeCamera());

    public static void removeShakeCamera(bool isAllEnd) => OnScene(scene => scene.cameraCtrl?.removeShakeCamera(isAllEnd));

    public static void ScaleUpCamera(Vector3 toPos, float duration, LuaFunctionRef? func)
    {
        if (curScene?.cameraCtrl is { } camera)
            Guard(() => camera.ScaleUpCamera(toPos, duration, func), "scaleUpCamera");
        else
            func?.Dispose();
    }

    /// <summary>Zooms the camera towards a unit. Does nothing for a unit that stands at the origin.</summary>
    public static void ScaleUpUnitEffect(uint unitID, float duration, LuaFunctionRef? func)
    {
        var point = (curScene?.GetUnitById(unitID) as SoldierUnit)?.GetRandomSoliderPos() ?? GetRole(unitID)?.Position ?? default;
        if (point != Vector3.Zero)
            ScaleUpCamera(point, duration, func);
        else
            func?.Dispose();
    }

    // floating texts

    /// <param name="cfgid">A row of the colour table.</param>
    public static void ShowPopText(uint unitID, string txt, int cfgid) => OnScene(scene => scene.ShowPopText(unitID, txt, cfgid));

    /// <param name="popId">A row of the floating-font table.</param>
    public static void AddUnitPopText(uint unitID, int popId, string txt) => Guard(() => RequireRole(unitID).AddUnitPopText(popId, txt));

    /// <summary>Shows a floating text in a panel for two seconds.</summary>
    public static void AddPopText(int id, string txt, int scale, Transform? parent, Vector3 pos) =>
        AddPanelText(id, txt, scale, parent, pos, PopTextNew.ALIGN_CENTER, 1);

    /// <summary>Shows a floating text in a panel, without a time limit.</summary>
    public static void AddPopText2(int id, string txt, int scale, Transform? parent, Vector3 pos, int alignType) =>
        AddPanelText(id, txt, scale, parent, pos, alignType, -1);

    public static void AddTotalDamageText(Transform? parent, int skillId, int damage, Vector3 pos)
    {
        if (curScene != null && ConfigAsset.Instance.GetById<FightFloatingFontConfig>(TOTAL_DAMAGE_FONT) is { } font)
            curScene.popTextPlayer?.AddTotalDamagePopText(parent, (uint)skillId, damage.ToString(), pos, font);
    }

    public static void RemoveTotalDamageText() => curScene?.popTextPlayer?.RemoveTotalDamagePopText();

    // loot

    /// <param name="endPos">The position that the loot flies to when it is collected.</param>
    public static void DropOutItem(
        uint unitID,
        string modelName,
        string atlas,
        string iconName,
        Vector3 endPos,
        int type,
        int num,
        float delay,
        bool hasChat
    )
    {
        if (curScene?.FindUnit(unitID) is { } unit)
            Field?.DropOutItem(modelName, atlas, iconName, unit.Position, endPos, type, num, delay, hasChat);
    }

    public static void OnRecoverAllDropOutItem()
    {
        if (curScene != null)
            Field?.RecoverAllItem();
    }

    public static void CollectAllDropItem() => Field?.CollectAllItem();

    /// <summary>The controller of the battle's map; null while no map is loaded.</summary>
    static BattleSceneController? Field => BattleSceneController.instance != null ? BattleSceneController.instance : null;

    static void AddPanelText(int id, string txt, int scale, Transform? parent, Vector3 pos, int alignType, float duration)
    {
        if (
            AssetLoader2.Instance?.loadUIObject("prefab/common/poptextnew.vaskel", "PopTextNew", typeof(GameObject))
            is not GameObject template
        )
            return;
        var text = GameObject.Instantiate(template);
        text.Transform.SetParent(parent, false);
        text.Transform.LocalPosition = pos;
        text.Transform.LocalScale = Vector3.One;
        text.GetComponent<PopTextNew>()
            ?.AddPopText(
                id,
                txt,
                scale,
                pos,
                Camera.Main,
                GameObjectUtil.getUiCamera(),
                _needChange: false,
                _playEffect: false,
                alignType,
                _numPlayEffect: false,
                _playAlpha: false,
                duration
            );
    }
}

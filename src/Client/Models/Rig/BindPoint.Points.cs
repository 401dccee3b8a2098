using kq.res;

// Points, bones, and the weapons that hang on them.
public partial class BindPoint
{
    internal const string LEFT_HAND = "H_weapon_L";
    internal const string RIGHT_HAND = "H_weapon_R";
    const string OTHER_HAND = "H_weapon_O";

    // the bind texts of the effect table that stand for several points
    const int OTHER_WEAPONS = 8;
    const int OTHER_WEAPON_EFFECTS = 9;

    /// <summary>The copies that <see cref="initWepon"/> made.</summary>
    public GameObject? leftWepon;
    public GameObject? rightWepon;
    public GameObject?[]? otherWeapons;

    readonly Dictionary<string, Transform> bones = [];

    /// <summary>Fills the points from the names in the model. A name that is not there empties its point.</summary>
    [Callable]
    public void findBind()
    {
        point_botom = find("bottom");
        point_top = find("top");
        point_hit = find("hit") ?? find("Bip001 Spine");
        weapon_left = find(LEFT_HAND);
        weapon_right = find(RIGHT_HAND);
        weapon_effect_left = find("H_wuqi_L");
        weapon_effect_right = find("H_wuqi_R");
        var others = RigSearch.FindAllContaining(OTHER_HAND, Transform);
        weapon_others = others.Count > 0 ? [.. others] : null;
        if (others.Count > 0)
            weapon_effect_others = [.. others.Select(point => find("H_wuqi_O" + point.Name.Replace(OTHER_HAND, "")))];

        GameObject? find(string name) => RigSearch.Find(name, Transform);
    }

    /// <summary>Returns the bone of exactly that name, else the model's root. The bones are collected once.</summary>
    public Transform GetBone(string name)
    {
        if (name.Equals("root", StringComparison.OrdinalIgnoreCase))
            return Transform;
        if (bones.Count == 0)
            FindBone(bones, Transform);
        // a weapon or an effect that was collected with the bones may have left since
        return bones.TryGetValue(name, out var bone) && bone.IsChildOf(Transform) ? bone : Transform;
    }

    /// <summary>Adds all transforms below the root to the map by name, depth first; of two with one name the later one stays.</summary>
    [LuaHidden]
    public void FindBone(Dictionary<string, Transform> map, Transform? root)
    {
        if (root == null)
            return;
        foreach (var child in RigSearch.Children(root))
        {
            map[child.Name] = child;
            FindBone(map, child);
        }
    }

    /// <summary>
    /// <see cref="FindBone"/> for scripts: fills the script's own table, of which a dictionary parameter would only get a copy.
    /// </summary>
    [LuaVisible("FindBone")]
    public void FindScriptBone(LuaTableRef map, Transform? root)
    {
        var found = new Dictionary<string, Transform>();
        FindBone(found, root);
        using (map)
            foreach (var (name, bone) in found)
                map.Set(name, bone);
    }

    /// <summary>
    /// The anchor for a bind text of the effect table: a point from "1" to "7", or a bone. The root stands in for a missing one.
    /// </summary>
    public Transform showPos(string name) =>
        CodeOf(name) switch
        {
            1 => OrRoot(weapon_left),
            2 => OrRoot(weapon_right),
            3 => OrRoot(point_top),
            4 => OrRoot(point_botom),
            5 => Transform,
            6 => OrRoot(weapon_effect_left),
            7 => OrRoot(weapon_effect_right),
            _ => GetBone(name),
        };

    /// <summary>Returns the further weapon points for "8", and their effect points for "9".</summary>
    public GameObject?[]? getOtherWeapon(string name) =>
        CodeOf(name) switch
        {
            OTHER_WEAPONS => weapon_others,
            OTHER_WEAPON_EFFECTS => weapon_effect_others,
            _ => null,
        };

    public GameObject?[]? getBillet() => BilletPos;

    /// <summary>
    /// Loads the weapon's model for each hand that has a point. The weapons go back to the pool with the character's model.
    /// </summary>
    [Callable]
    public void LoadWeaps(string? weapon) => LoadWeapsAndCallBack(weapon, null);

    /// <param name="func">Gets each weapon before it is attached.</param>
    public void LoadWeapsAndCallBack(string? weapon, Action<GameObject>? func)
    {
        if (string.IsNullOrEmpty(weapon))
            return;
        LoadWeapon("weapon2/" + weapon + "_l", weapon_left, func);
        LoadWeapon("weapon2/" + weapon + "_r", weapon_right, func);
    }

    /// <summary>Puts copies of weapon templates on the points, without the pool; <paramref name="other"/> on each further point.</summary>
    public void initWepon(GameObject? left, GameObject? right, GameObject? other)
    {
        if (left != null)
            leftWepon = CopyTo(left, weapon_left);
        if (right != null)
            rightWepon = CopyTo(right, weapon_right);
        if (other != null && weapon_others != null)
            otherWeapons = Array.ConvertAll(weapon_others, point => CopyTo(other, point));
    }

    static int CodeOf(string name) => int.TryParse(name, out int code) ? code : 0;

    Transform OrRoot(GameObject? point) => point != null ? point.Transform : Transform;

    static GameObject? CopyTo(GameObject template, GameObject? point)
    {
        if (point == null)
            return null;
        var copy = GameObject.Instantiate(template);
        copy.Transform.AttachTo(point.Transform);
        return copy;
    }

    void LoadWeapon(string path, GameObject? hand, Action<GameObject>? func)
    {
        if (hand == null)
            return;
        var use = new ModelUse(GameObject);
        ModelManager.GetInst().LoadModel(path, GameObject.Layer, OnLoaded);

        void OnLoaded(EngineObject? loaded, object?[]? param)
        {
            if (loaded is not GameObject weapon)
                return;
            if (use.IsOver || hand == null)
            {
                GameObjectUtil.DisposeGameObject(weapon);
                return;
            }
            try
            {
                func?.Invoke(weapon);
            }
            finally
            {
                Attach(weapon, hand); // attach even when the callback throws, or nobody would own the weapon
            }
        }
    }

    void Attach(GameObject weapon, GameObject hand)
    {
        AssetLoader2.Instance?.ReplaceShader(weapon);
        weapon.SetActive(true);
        weapon.Transform.AttachTo(hand.Transform);
        CheckOnUiDepth(weapon);
    }

    /// <summary>Sorts the weapon above the panel's canvas when the model stands in a panel.</summary>
    void CheckOnUiDepth(GameObject weapon)
    {
        if (GameObject.Layer != Layers.UI || PanelSorting.CanvasOf(Transform) is not { } canvas)
            return;
        foreach (var renderer in weapon.GetComponentsInChildren<Renderer>())
            renderer.SortingOrder = canvas.SortingOrder + 1;
    }
}

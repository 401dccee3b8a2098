/*
 * Gives one map NPC its looks and something for taps to hit. initLoad chooses by kind: persons,
 * horses and doors start a model load whose callback passes through Receiver, which registers and
 * attaches the model before a method for that kind poses it; tap areas and chests only get a
 * collider on the unit's own object. Colliders added to loaded models are kept in a list, so that
 * clear can strip them before the base class gives the models back. DebugLoad is a separate path
 * that shows a tile's picture instead.
 */
using kq;
using kq.city;
using kq.res;
using ztmap;

namespace rpg;

/// <summary>An NPC of the exploration map. The NPC's kind decides what it shows; box colliders let taps find it.</summary>
[LuaVisible("rpg.RpgNpcMonsterUnit")]
public partial class RpgNpcMonsterUnit : RpgUnitBase
{
    const int Hero = 1;
    const int Horse = 2;
    const int Door = 3;
    const int Exit = 5;
    const int TapArea = 6;
    const int Chest = 7;
    const int RestingHero = 9;
    const int Npc = 99;

    const float DebugPictureDepth = -12;

    /// <summary>The NPC's kind: the "npctype" of its configuration.</summary>
    public int type;
    public BindPoint_horse? horse;
    public GameObject? door;

    /// <summary>Shows the picture of <see cref="tiles"/>.</summary>
    public SpriteRenderer? img;
    public Tiles? tiles;

    /// <summary>The colliders that this unit added to its models, and removes before the models go back to their pool.</summary>
    readonly List<Collider> lentColliders = [];

    /// <param name="resid">A row of the hero or NPC table, or the name of a model, depending on the kind.</param>
    public void initLoad(LuaTableRef npcCfg, string? resid)
    {
        type = npcCfg.ReadInt("npctype");
        var models = ModelManager.GetInst();
        // A kind without a case, such as 4, gets neither model nor collider.
        switch (type)
        {
            case Hero or RestingHero or Npc:
                LoadPerson(new cUnitConfig(type == Npc ? cUnitConfig.NPC : cUnitConfig.HERO, (uint)LuaUtil.Int(resid)));
                break;
            case Horse:
                models.LoadHorse(resid ?? "", GameObject.Layer, Receiver(OnHorse));
                break;
            case Door or Exit:
                models.LoadModel("effect/" + resid?.ToLowerInvariant(), GameObject.Layer, Receiver(OnDoor));
                break;
            case TapArea:
                // The box is off centre: x runs from -1.75 to 2.75 and y from -0.5 to 1.5.
                EnsureOwnCollider(new Vector3(0.5f, 0.5f, 0), new Vector3(4.5f, 2, 2));
                break;
            case Chest:
                EnsureOwnCollider(new Vector3(0, 0.5f, 0), new Vector3(3, 2, 2));
                Transform.Find("BaoXiang")?.GameObject.SetActive(true);
                break;
        }
    }

    /// <summary>Shows the picture of a tile in place of a model.</summary>
    public void DebugLoad(Tiles tiles)
    {
        this.tiles = tiles;
        // The path is cut at its first dot: "a/b.png" gives "rpgmap/a/b.vaskel".
        string bundle = $"rpgmap/{tiles.imagepath.Split('.')[0]}.vaskel";
        AssetLoader2.Instance?.LoadUIAsync(bundle, MapFile.ImageName(tiles.imagepath), typeof(Sprite), (sprite, _) => ShowPicture(sprite));
    }

    public override void clear()
    {
        // Must precede base.clear, which empties the model list, and be immediate: a deferred
        // removal would let models reach the pool with these colliders still on them.
        lentColliders.ForEach(DestroyImmediate);
        lentColliders.Clear();
        horse = null;
        door = null;
        base.clear();
    }

    LoadAssetCallback Receiver(Action<GameObject> place) =>
        (loaded, _) =>
        {
            if (loaded is not GameObject model)
                return;
            // The engine's comparison is also true for a destroyed unit. Its clear has already run
            // by then, so a model that arrives late has to be given back here.
            if (this == null)
            {
                GameObjectUtil.DisposeGameObject(model);
                return;
            }
            // Registered before it is posed, so that clear gives it back; attached before that
            // too, because the poses set local values.
            AddModel(model);
            model.Transform.AttachTo(Transform);
            place(model);
            UpdateShadowH(true);
        };

    void LoadPerson(cUnitConfig row)
    {
        if (row.IsNull())
            LoggerHelper.Error($"the NPC at {GridX},{GridY} gets no model: its table has no row {row.unitId}");
        else
            ModelManager.GetInst().LoadRole(row.model, GameObject.Layer, Receiver(model => OnPerson(model, row)));
    }

    void OnPerson(GameObject model, cUnitConfig row)
    {
        if (RpgSceenController.is3DScene)
            model.Transform.LocalEulerAngles = new Vector3(0, 135, 0);
        else
        {
            model.Transform.LocalPosition = new Vector3(0, 0, -5);
            model.Transform.EulerAngles = new Vector3(0, type == RestingHero ? 200 : 140, 0);
        }
        // Inactive colliders count as well; a single box anywhere in the model means that none is
        // lent.
        if (model.GetComponentInChildren<BoxCollider>(true) == null)
            foreach (var renderer in model.GetComponentsInChildren<Renderer>())
                LendColliderAround(renderer);
        rolebind = model.GetComponent<BindPoint>();
        rolebind?.LoadWeaps(row.weapon);
        // Works only after rolebind is set, since toidle goes through it.
        if (type == RestingHero)
            toidle(true);
    }

    void OnHorse(GameObject model)
    {
        model.Transform.EulerAngles = new Vector3(0, 140, 0);
        horse = model.GetComponent<BindPoint_horse>();
        if (model.GetComponentInChildren<BoxCollider>(true) == null)
            lentColliders.Add(AddBox(model, new Vector3(-0.5f, 0.5f, 0), new Vector3(2)));
    }

    void OnDoor(GameObject model)
    {
        door = model;
        model.Transform.LocalPosition = new Vector3(0, -0.1f, 0);
        if (RpgSceenController.is3DScene)
        {
            model.Transform.EulerAngles = new Vector3(-7.73f, 0, 0);
            // Turns the attached model too, so it must follow the line above: in an unrotated unit
            // the model ends at 78 - 7.73 = 70.27 degrees about x.
            Transform.LocalEulerAngles = new Vector3(78, 0, 0);
        }
        if (model.GetComponent<BoxCollider>() == null)
            lentColliders.Add(AddBox(model, Vector3.Zero, new Vector3(2)));
    }

    void ShowPicture(EngineObject? picture)
    {
        if (this == null || picture is not Sprite sprite)
            return;
        // Read before img is set, so that a second picture adds no second box.
        bool isFirstPicture = img == null;
        img = GameObject.GetOrAdd<SpriteRenderer>();
        img.Sprite = sprite;
        Transform.LocalPosition = Transform.LocalPosition with { Z = DebugPictureDepth };
        if (isFirstPicture)
            AddBox(GameObject, Vector3.Zero, new Vector3(img.Size, 1));
    }

    /// <summary>
    /// Adds a collider around a renderer. A figure of jointed parts has no bounds before it is drawn, and gets a box of a person's size.
    /// </summary>
    void LendColliderAround(Renderer renderer)
    {
        // Renderer bounds are in world space, but a box collider is measured in its owner's: at
        // scale 2, a world size of 4 becomes 2.
        var bounds = renderer.Bounds.Transformed(renderer.Transform.WorldToLocal);
        if (bounds.Size == Vector3.Zero)
            bounds = new Bounds(Vector3.UnitY, new Vector3(0.5f, 1, 0.5f));
        lentColliders.Add(AddBox(renderer.GameObject, bounds.Center, bounds.Size));
    }

    /// <summary>
    /// The box stays through clear, because it sits on the unit and not on a pooled model; the
    /// check keeps a repeated initLoad from adding another.
    /// </summary>
    void EnsureOwnCollider(Vector3 centre, Vector3 size)
    {
        if (GetComponent<BoxCollider>() == null)
            AddBox(GameObject, centre, size);
    }

    static BoxCollider AddBox(GameObject owner, Vector3 centre, Vector3 size)
    {
        var box = owner.AddComponent<BoxCollider>();
        box.Center = centre;
        box.Size = size;
        return box;
    }
}

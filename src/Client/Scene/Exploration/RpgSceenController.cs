namespace rpg;

/// <summary>
/// The exploration map, flat or 3D, on the object that gets its pointer events. Scripts start it, add units and order walks; it builds the
/// cells, turns taps into walks and lets the camera follow the player. This file holds what scenes and scripts set, and the life cycle.
/// </summary>
[LuaVisible("rpg.RpgSceenController")]
public partial class RpgSceenController : Component
{
    /// <summary>Gives the cells of flat maps markers too.</summary>
    public static bool RpgDebug;
    public static bool is3DScene;

    /// <summary>Whether the camera follows the player, and taps make the player walk.</summary>
    public static bool CamUpdateMove;

    /// <summary>How fast units turn: the share of the remaining turn per second.</summary>
    public static int RotateSpeed;

    /// <summary>With <see cref="CamRightPosX"/>, how far the camera of a 3D map goes.</summary>
    public static float CamLeftPosX;
    public static float CamRightPosX;

    /// <summary>The camera of the controller that started last.</summary>
    public static Camera? mainC;

    // Euler angles of a unit that walks that way; "front" is up the screen.
    public static Vector3 Rotation_Front;
    public static Vector3 Rotation_Front_Left;
    public static Vector3 Rotation_Front_Right;
    public static Vector3 Rotation_Back;
    public static Vector3 Rotation_Back_Left;
    public static Vector3 Rotation_Back_Right;
    public static Vector3 Rotation_Left;
    public static Vector3 Rotation_Right;

    /// <summary>The camera that follows the player; orthographic on flat maps.</summary>
    [Authored]
    public Camera cam;

    /// <summary>The camera that draws a 3D map, and casts the rays of its taps.</summary>
    [Authored]
    public Camera? ModelCam;

    /// <summary>The space of the cells, and the parent of their markers.</summary>
    [Authored]
    public Transform MapLayer;

    [Authored]
    public Transform RoleLayer;

    [Authored]
    public Transform? Scene3DRoot;

    /// <summary>The backdrop; its size is the map's.</summary>
    [Authored]
    public SpriteRenderer? map;

    /// <summary>The template of a piece of the backdrop.</summary>
    [Authored]
    public SpriteRenderer? ChildSprite;

    /// <summary>The template of all units. The object must be named "unit".</summary>
    [Authored]
    public GameObject unitbase;

    /// <summary>The callback for every cell that the player's unit heads for: see <see cref="RpgUnitBase.movefun"/>.</summary>
    public LuaFunctionRef? move;

    /// <summary>The callback that gets the id of each walking unit of type 0 or 1, every frame.</summary>
    public LuaFunctionRef? moveUpdate;

    /// <summary>The callback for a tap that has given the player a path.</summary>
    public LuaFunctionRef? MainUnitClickLua;

    /// <summary>The callback for a tap on a unit; gets the unit's column and row.</summary>
    public LuaFunctionRef? MainUnitClickNpcLua;

    /// <summary>The callback for a tap while the map's root table says "collecting".</summary>
    public LuaFunctionRef? StopCollectLua;

    // only scripts read the next five fields
    [Authored]
    public BindPoint? MainRole;

    [Authored]
    public int layerMask;

    [Authored]
    public string mapresUrl = "";

    [Authored]
    public float mapres_w;

    [Authored]
    public float mapres_h;

    LuaTableRef? mapcfg;
    LuaTableRef? luaMapRoot;

    static RpgSceenController() => Reset();

    public Color White => Color.White;
    public Color Red => new(1, 1, 0);

    /// <summary>Starts the map. The function "onMapready" of the root table is called once units can be added.</summary>
    /// <param name="config">"dataid" names the map file; "resid", "lengthw" and "hw" the backdrop, its pieces and its pixels.</param>
    /// <param name="root">The map's root table, with "Scene3D", "CamUpdateMove", "collecting", "onMapready", "Ai".</param>
    public void InitRpgCtrl(LuaTableRef config, LuaTableRef root)
    {
        Held.Replace(ref mapcfg, config);
        Held.Replace(ref luaMapRoot, root);
        is3DScene = Convert.ToBoolean(root.Get("Scene3D"));
        CamUpdateMove = Convert.ToBoolean(root.Get("CamUpdateMove"));
        if (is3DScene)
            MakeClickEffect();
        initRpgMapRes();
    }

    /// <summary>Lets the scripts' AI take its next step; the argument is not used.</summary>
    public void DoPathingEnd(bool flag)
    {
        using var ai = luaMapRoot?.ReadTable("Ai");
        using var nextStep = ai?.ReadFunction("nextStep");
        nextStep.Report(true);
    }

    /// <param name="direction">The direction, from 1 (up the screen) counter-clockwise to 8.</param>
    public void SetDirectionVector3(int direction, Vector3 vector)
    {
        switch (direction)
        {
            case 1:
                Rotation_Front = vector;
                break;
            case 2:
                Rotation_Front_Left = vector;
                break;
            case 3:
                Rotation_Left = vector;
                break;
            case 4:
                Rotation_Back_Left = vector;
                break;
            case 5:
                Rotation_Back = vector;
                break;
            case 6:
                Rotation_Back_Right = vector;
                break;
            case 7:
                Rotation_Right = vector;
                break;
            case 8:
                Rotation_Front_Right = vector;
                break;
        }
    }

    public Transform? Get3DGoRoot() => Scene3DRoot;

    public int GetLightMapsLength() => LightMaps.Maps.Length;

    /// <summary>Makes shadows fall on the height of the given object.</summary>
    public bool SetRenderSetting(Transform ground)
    {
        if (ModelCam?.GetComponent<RenderSetting>() is { } setting)
        {
            setting.pos = ground.Position.Y;
            setting.updateShadow();
        }
        return true;
    }

    /// <summary>Resets the static settings, which outlive a map but not a restart.</summary>
    internal static void Reset()
    {
        RpgDebug = false;
        is3DScene = false;
        CamUpdateMove = true;
        RotateSpeed = 10;
        CamLeftPosX = 0;
        CamRightPosX = 0;
        mainC = null;
        Rotation_Front = new(-45, 0, 0);
        Rotation_Front_Left = new(-7, -60, 10);
        Rotation_Front_Right = new(-7, 35, -10);
        Rotation_Back = new(10, 180, 0);
        Rotation_Back_Left = new(-185, 30, -170);
        Rotation_Back_Right = new(5, 120, -12);
        Rotation_Left = new(0, 270, 30);
        Rotation_Right = new(0, 90, -30);
    }

    protected override void OnStart()
    {
        mainC = cam;
        SceneCameras.Enter(SceneKind.Exploration, cam);
    }

    protected override void OnUpdate()
    {
        if (CamUpdateMove)
            updateCamera();
        RepeatHeldTap();
    }

    protected override void OnDestroyed()
    {
        LuaRef?[] held = [mapcfg, luaMapRoot, move, moveUpdate, MainUnitClickLua, MainUnitClickNpcLua, StopCollectLua];
        foreach (var reference in held)
            reference?.Dispose();
    }
}

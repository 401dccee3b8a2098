using Engine;
using Gallery.Shown;

namespace Gallery;

/// <summary>A small scene that shows one feature of the engine and builds itself into an empty world.</summary>
abstract class GalleryScene
{
    public static readonly GalleryScene[] All =
    [
        new Controls(),
        new Texts(),
        new Order(),
        new Village(),
        new Tiles(),
        new Rows(),
        new Following(),
        new Flying(),
        new Looks(),
        new Animators(),
        new EaseCurves(),
        new Pointers(),
        new Sounds(),
        new DebugWindows(),
        new Damage(),
        new Load(),
        new Army(),
        new Boxes(),
        new Lists(),
        new Scrolling(),
        new Rewards(),
        new Motions(),
        new SmallMotions(),
        new LinkedTexts(),
        new Shapes(),
        new CameraPresets(),
        new Cast(),
        new UnitStates(),
        new UnitMaterials(),
        new BattleEffects(),
        new HeroPoints(),
        new HeadWidgets(),
        new SkillPreview(),
        new ModelPictures(),
        new Fades(),
        new MapGround(),
        new WaterAndFog(),
        new TowerAttack(),
        new Grove(),
    ];

    public static GalleryScene? Find(string name) => Array.Find(All, s => s.Name == name);

    public abstract string Name { get; }

    /// <summary>What the scene shows, in one line for the list of scenes.</summary>
    public abstract string Shows { get; }
    public abstract void Build();

    /// <summary>Parts of the errors that the scene logs on purpose; any other error fails the gallery.</summary>
    public virtual string[] Errors => [];

    /// <summary>The seconds until the scene's picture is worth taking.</summary>
    public virtual float SettleTime => 0.2f;
}

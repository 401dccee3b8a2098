using System.Collections;
using System.Numerics;
using Engine;
using kq.config;

namespace Gallery.Shown;

/// <summary>A scene of the sample content's models, which come from the model manager as they do in the game.</summary>
abstract class ModelScene : ClientScene
{
    /// <summary>The people of the cast, with what they hold.</summary>
    protected static readonly (string Model, string Weapon)[] People =
    [
        ("lin_ze", "glaive"),
        ("su_wan", "bow"),
        ("gu_yan", "hammer"),
        ("b_qiangbing_role01", "lance"),
        ("b_gongbing_role01", "bow"),
        ("w_yang_skin", ""),
    ];

    protected Camera camera = null!;
    Transform labels = null!;

    /// <summary>The paths of the models that <see cref="Spawn"/> is asked for besides people and weapons.</summary>
    protected virtual IEnumerable<string> MoreModels => [];

    protected abstract IEnumerator Show();

    protected sealed override IEnumerator Play()
    {
        ConfigAsset.Instance.Open(FileUtilNew.GetPersisitPath() + "/data.db");
        Camera.Main!.Enabled = false;
        camera = new GameObject("camera").AddComponent<Camera>();
        camera.Depth = Camera.Main?.Depth ?? -1;
        camera.CullingMask = 1 << Layers.Default;
        camera.Background = new Color(0.616f, 0.702f, 0.416f);
        camera.GameObject.AddComponent<EveryFrame>().Step = EffectManager.GetInst().Update;
        var canvas = GameObject.NewElement("Labels");
        canvas.AddComponent<Canvas>().ReferenceHeight = 640;
        labels = canvas.Transform;

        var weapons = People.Where(p => p.Weapon != "").SelectMany(p => new[] { $"weapon2/{p.Weapon}_l", $"weapon2/{p.Weapon}_r" });
        ModelManager.GetInst().PreloadRes(string.Join(',', [.. People.Select(p => "role/" + p.Model), .. weapons, .. MoreModels]));
        yield return null;
        yield return Show();
    }

    /// <summary>
    /// Places a copy of a model. Without scripts the preload has read all bundles inside its call, so the copy comes at once.
    /// </summary>
    protected static GameObject Spawn(string path, Vector3 position, float yaw)
    {
        GameObject model = null!;
        ModelManager.GetInst().LoadModel(path, Layers.Default, (copy, _) => model = (GameObject)copy!);
        model.Transform.Position = position;
        model.Transform.EulerAngles = new(0, yaw, 0);
        return model;
    }

    protected static BindPoint Armed(int person, Vector3 position, float yaw)
    {
        var rig = Spawn("role/" + People[person].Model, position, yaw).GetComponent<BindPoint>()!;
        rig.LoadWeaps(People[person].Weapon);
        return rig;
    }

    /// <summary>Looks a little down on a wall of figures that is this many units high around the origin.</summary>
    protected void LookAtWall(float height)
    {
        camera.Orthographic = true;
        camera.OrthographicSize = height / 2;
        camera.Transform.EulerAngles = new(12, 0, 0);
        camera.Transform.Position = camera.Transform.Forward * -20;
    }

    protected void Caption(string text, Vector3 below)
    {
        var at = camera.WorldToViewport(below);
        float width = 640f * Screen.Width / Screen.Height;
        Panel.Label(labels, text, at.X * width - 90, (1 - at.Y) * 640 + 6, 180, 26, 18, Panel.Ink, TextAlignment.MiddleCenter);
    }

    protected sealed class EveryFrame : Component
    {
        public Action? Step;

        protected override void OnUpdate() => Step?.Invoke();
    }
}

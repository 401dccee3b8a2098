/*
 * Lays out material values side by side, each with a caption. Build puts a row of soldiers in
 * front of the canvas camera, one for each entry of the table, and gives each soldier its own
 * material with one value set. Below them, Bars does the same with UI pictures, ModelInPanel shows
 * what a second camera renders into a texture, and Blurred shows a blurred capture of the first
 * camera.
 */
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

/// <summary>One model under each value that the game writes into materials.</summary>
sealed class Looks : GalleryScene
{
    public override string Name => "materials";
    public override string Shows => "the values of materials, a camera's picture in a panel, a blurred backdrop";
    public override float SettleTime => 1;

    /// <summary>
    /// One entry makes one column: the caption, the shader to look up, the float property to set on
    /// it and its value.
    /// </summary>
    static readonly (string Title, string Shader, string Property, float Value)[] shown =
    [
        ("as it is", "Custom/role", "_Alpha", 1),
        ("hit", "Custom/role", "_RimLight", 0.5f),
        ("side colour", "Custom/role", "_TeamColor", 1),
        ("brighter", "Custom/role", "_Light", 1.5f),
        ("faded", "Custom/role", "_Alpha", 0.4f),
        ("dissolving", "Custom/dissolve", "_BurnAmount", 0.45f),
        ("see-through", "Custom/TextureAlpha", "_Transparency", 0.5f),
    ];

    public override void Build()
    {
        var root = Open();
        var camera = root.GameObject.GetComponent<Canvas>()!.Camera!;
        camera.Transform.Position = new(0, 0, -20);
        Box(root, "Back", 20, 20, 1098, 330, Paper);
        for (int i = 0; i < shown.Length; i++)
        {
            var (title, shader, property, value) = shown[i];
            // A step of 1.56 units here goes with a step of 156 for the labels below. Seven
            // soldiers run from x = -4.7 to 4.66, so a longer table needs new spacing.
            var soldier = Clay.Soldier(Red, new(-4.7f + i * 1.56f, 0.25f, 0));
            soldier.Transform.LocalEulerAngles = new(0, 160, 0);
            // A new material for each soldier keeps its value from showing on the others; the
            // renderers of one soldier share it.
            var material = new Material(Shader.Find(shader));
            material.SetFloat(property, value);
            // The side colour needs two properties: the float from the table and the colour
            // itself.
            if (property == "_TeamColor")
                material.SetColor("_To", new(0.5f, 0.7f, 1.6f));
            foreach (var part in soldier.GetComponentsInChildren<Renderer>())
            {
                part.SharedMaterial = material;
                // Draws the soldiers after renderers of order 0, so that they are not hidden
                // behind the box.
                part.SortingOrder = 1;
            }
            Label(root, title, 20 + i * 156, 305, 156, 30, 18, alignment: TextAlignment.MiddleCenter);
        }
        Bars(root);
        ModelInPanel(root);
        Blurred(root, camera);
    }

    static void Bars(Transform root)
    {
        Label(root, "pictures: grey, bright, dissolving", 30, 370, 400, 30, 18);
        (string, float)[] values = [("_IsGray", 1), ("_Strength", 1.5f), ("_BurnAmount", 0.4f)];
        for (int i = 0; i < values.Length; i++)
        {
            var box = Box(root, "Picture", 30 + i * 130, 410, 110, 80, Red);
            box.Material = new Material(Shader.Find("UI/Custom/Default"));
            box.Material.SetFloat(values[i].Item1, values[i].Item2);
            // The dissolve needs its keyword as well as its amount; the keyword is switched off
            // for the grey and the bright picture.
            box.Material.SetKeyword("DISSOLVEA", values[i].Item1 == "_BurnAmount");
        }
    }

    /// <summary>A second camera draws a model into a texture that a panel shows.</summary>
    static void ModelInPanel(Transform root)
    {
        // 200 by 230 has nearly the proportions of the 190 by 218 element that shows it, so the
        // model is not distorted.
        var target = new RenderTexture(200, 230, 24, 4);
        var camera = new GameObject("ModelCam").AddComponent<Camera>();
        camera.Target = target;
        // This camera sees a single layer, so the soldier's whole tree is moved to that layer
        // below. Both also stand at x = 100, far from the row of soldiers.
        camera.CullingMask = 1 << Layers.FitSkill;
        camera.FieldOfView = 30;
        camera.Background = default;
        // A lower depth renders earlier, so the texture is filled before a camera of higher depth
        // draws the panel.
        camera.Depth = -1;
        camera.Transform.Position = new(100, 1, -4.4f);
        var soldier = Clay.Soldier(Gold, new(100, 0, 0));
        soldier.Transform.LocalEulerAngles = new(0, 200, 0);
        Layers.SetTree(soldier, Layers.FitSkill);
        Label(root, "a camera's picture", 460, 370, 220, 30, 18);
        Box(root, "Frame", 460, 405, 200, 210, Shade).Color = new(0.75f, 0.66f, 0.52f);
        Element(root, "Model", 465, 400, 190, 218).GameObject.AddComponent<RawImage>().Texture = target;
    }

    static void Blurred(Transform root, Camera camera)
    {
        Label(root, "the screen behind, blurred", 720, 370, 300, 30, 18);
        var glass = Element(root, "Glass", 720, 405, 372, 210).GameObject.AddComponent<RawImage>();
        // Stays hidden until the callback has a picture for it, as an image without a texture
        // would cover the place with a plain area.
        glass.Enabled = false;
        var blur = new Material(Shader.Find("Camera/Blur"));
        blur.SetFloat("_BlurSize", 2);
        ScreenEffects.CaptureBlurred(
            camera,
            blur,
            2,
            2,
            picture =>
            {
                glass.Texture = picture;
                glass.Enabled = true;
            }
        );
    }
}

/*
 * Checks that an object which throws while it is collected, built or drawn leaves the rest of the
 * picture intact. Two nested classes throw on demand: a renderer in the world and an element on a
 * canvas. The constructor prepares the camera, the canvas and a green square as bystander, then a
 * test sets the flags, draws and probes colours at world positions. A second test replaces the
 * arrays of a mesh and a line with null and expects them to count as empty.
 */
namespace Engine.Tests;

/// <summary>What a mistake in one object costs the picture: that object, and one line in the log.</summary>
public class FailureTests : PictureTest
{
    /// <summary>Fails when it is collected for a camera, or when it is drawn.</summary>
    sealed class FaultySprite : Renderer
    {
        /// <summary>
        /// Goes into the message, so the text differs from one failing frame to the next; merging
        /// equal texts would not be enough to keep the log at one line.
        /// </summary>
        int failures;
        public bool FailsToCollect;
        public bool FailsToDraw;

        internal override void Collect(DrawList list, in CameraView view)
        {
            if (FailsToCollect)
                throw new InvalidOperationException($"on purpose {++failures}");
            list.Add(this, 0, 0, 0, DrawList.Transparent, 0);
        }

        internal override void Draw(Painter painter, int part)
        {
            if (FailsToDraw)
                throw new InvalidOperationException($"on purpose {++failures}");
        }
    }

    sealed class FaultyImage : Graphic
    {
        public bool FailsToBuild;
        public bool FailsToDraw;
        /// <summary>
        /// Throwing from the getter puts the failure where the texture is fetched for drawing,
        /// after the mesh has been built.
        /// </summary>
        public override Texture? MainTexture => FailsToDraw ? throw new InvalidOperationException("on purpose") : null;

        protected override void PopulateMesh(UiMesh mesh)
        {
            if (FailsToBuild)
                throw new InvalidOperationException("on purpose");
            base.PopulateMesh(mesh);
        }
    }

    readonly Camera camera;
    readonly RectTransform panel;

    public FailureTests()
    {
        camera = FlatCamera(3.2f);
        var canvas = GameObject.NewElement("Main").AddComponent<Canvas>();
        canvas.Camera = camera;
        canvas.ReferenceHeight = 640;
        panel = canvas.GameObject.Rect!;
        Square(Green, -2);
    }

    T Element<T>(string name, float x)
        where T : Graphic, new()
    {
        var image = GameObject.NewElement(name, panel).AddComponent<T>();
        image.Rect.AnchoredPosition = new(x, 0);
        return image;
    }

    [Theory]
    [InlineData("drawing of FaultySprite 'Ground/tree'")]
    [InlineData("drawing of FaultySprite 'Ground/tree'", true)]
    [InlineData("drawing of FaultyImage 'Main/Mark'")]
    [InlineData("mesh of FaultyImage 'Main/Mark'", true)]
    public void It_is_named_once_and_all_else_is_drawn(string line, bool early = false)
    {
        ExpectError(line);
        // The expected line also picks the culprit; early moves its failure from drawing to
        // collecting (sprite) or mesh building (image).
        bool sprite = line.Contains("Sprite");
        var tree = new GameObject("tree").AddComponent<FaultySprite>();
        tree.Transform.SetParent(new GameObject("Ground").Transform, false);
        (tree.FailsToCollect, tree.FailsToDraw) = (sprite && early, sprite && !early);
        var mark = Element<FaultyImage>("Mark", 0);
        (mark.FailsToBuild, mark.FailsToDraw) = (!sprite && early, !sprite && !early);
        Element<RawImage>("Icon", 200).Color = Blue;
        Draw();
        var shot = Draw();
        shot.Shows(Green, camera, -2, 0);
        shot.Shows(Blue, camera, 2, 0);
        // The sprite paints nothing even when it works, so the centre is white when the sprite
        // fails and black when the mark does.
        shot.Shows(sprite ? Color.White : Color.Black, camera, 0, 0);
        Assert.StartsWith(line + ": on purpose", Assert.Single(Errors)); // though its text may count the frames

        mark.FailsToBuild = mark.FailsToDraw = false;
        // The flags are plain fields that notify nobody, so a new mesh has to be requested; the
        // mark must then reappear, since a failure may not bar it for good.
        mark.MarkVerticesDirty();
        Draw().Shows(Color.White, camera, 0, 0);
    }

    [Fact]
    public void Cleared_arrays_are_empty()
    {
        var mesh = Mesh.Box(default, Vector3.One, Color.Red);
        var box = new GameObject("box").AddComponent<MeshFilter>();
        box.Mesh = mesh;
        box.GameObject.AddComponent<MeshRenderer>().SharedMaterial = new(Shader.Find("Unlit/Transparent"));
        var line = new GameObject("line").AddComponent<LineRenderer>();
        line.Points = [new(1, 0, 0), new(3, 0, 0)];
        line.StartWidth = line.EndWidth = 1;
        Draw().Shows(Color.White, camera, 2, 0);
        // Without colours the red box must turn white; without points the line from x = 1 to 3
        // must vanish.
        mesh.Colors = null!;
        mesh.Normals = null!;
        mesh.Uv = null!;
        line.Points = null!;
        var shot = Draw();
        shot.Shows(Color.White, camera, 0, 0);
        shot.Shows(Color.Black, camera, 2, 0);
        mesh.Vertices = null!;
        Draw().Shows(Color.Black, camera, 0, 0);
    }
}

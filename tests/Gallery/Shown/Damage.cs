/*
 * Instantiates a damaged template and shows the messages logged meanwhile on the panel. Keep
 * listens just for that time, so it is added before the template is loaded and removed afterwards.
 */
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class Damage : GalleryScene
{
    public override string Name => "damage";
    public override string Shows => "a damaged template, with what the log says";
    public override string[] Errors => ["damaged.template.xml", "cut.png"];

    public override void Build()
    {
        var root = Open();
        Box(root, "Log", 40, 280, 1058, 320, Paper);
        var log = Label(root, "", 60, 295, 1020, 290, 18, Ink, TextAlignment.UpperLeft);
        // Shows markup in a message as plain characters.
        log.RichText = false;
        void Keep(string text, string stack, LogType type) => log.text += text + "\n";
        Engine.Log.Message += Keep;
        if (Assets.BuiltIn<GameObject>("damaged") is { } template)
            GameObject.Instantiate(template, root);
        Engine.Log.Message -= Keep;
    }
}

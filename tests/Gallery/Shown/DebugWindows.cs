/*
 * Draws sample developer windows in immediate mode: OnGUI describes them anew at each call, and
 * the controls return their new state. Windows therefore keeps positions, scroll offset, inputs
 * and the click count in fields and writes the results back. ShowLog and ShowValues fill the two
 * windows, while ShowTable fills a fixed area below.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class DebugWindows : GalleryScene
{
    public override string Name => "debug";
    public override string Shows => "windows for developers";
    public override float SettleTime => 0.8f;

    public override void Build()
    {
        Panel.Open();
        new GameObject("windows").AddComponent<Windows>();
    }

    sealed class Windows : Component
    {
        Rect log = new(60, 50, 620, 420);
        Rect small = new(740, 120, 420, 330);
        Vector2 scroll;
        bool errors = true;
        string filter = "gate 关";
        int clicks;

        protected override void OnGUI()
        {
            // The returned rectangle is stored, or a window that was moved would jump back at the
            // next call. The numbers 1 and 2 tell the windows apart and must differ.
            log = DebugGui.Window(1, log, "日志 Log", ShowLog);
            small = DebugGui.Window(2, small, "Values", ShowValues);
            // The using block closes the area again; layout scopes must end in the reverse order
            // of their opening.
            using (DebugGui.Area(new(60, 500, 620, 110), new Color(0, 0, 0, 0.6f)))
                ShowTable();
        }

        static void ShowTable()
        {
            foreach (string bundle in (string[])["ui/login.vaskel", "atlasnew/tongyong.vaskel"])
                using (DebugGui.Horizontal())
                {
                    DebugGui.Label(bundle, new Color(0.5f, 1, 0.5f), 22, width: 340);
                    DebugGui.Label("3", width: 60);
                    DebugGui.Button("showinfo");
                }
        }

        void ShowLog()
        {
            using (DebugGui.Horizontal())
            {
                errors = DebugGui.Toggle(errors, "Errors");
                filter = DebugGui.TextField(filter, 200);
                // Button returns true in the call that sees the click, so each click counts once.
                if (DebugGui.Button("Click", 100))
                    clicks++;
                DebugGui.Label(clicks.ToString());
            }
            // The content is 40 rows, more than a height of 320 can show, so the offset has to be
            // kept between calls.
            scroll = DebugGui.ScrollView(
                scroll,
                600,
                320,
                () =>
                {
                    for (int i = 0; i < 40; i++)
                        DebugGui.Label(
                            $"{i:00}  雁回关 connected to the gate",
                            i % 7 == 3 ? new Color(1, 0.4f, 0.3f)
                                : i % 7 == 5 ? new Color(1, 0.9f, 0.3f)
                                : null
                        );
                }
            );
        }

        void ShowValues()
        {
            DebugGui.Label("18 点", size: 18);
            DebugGui.Label("20 点", new Color(0.5f, 1, 0.5f), 20);
            DebugGui.Label("22 点", new Color(1, 0.4f, 0.3f), 22);
            DebugGui.Space(10);
            using (DebugGui.Horizontal())
            {
                // Two columns side by side; captions and values match by position alone, so a new
                // line must go into both at the same place.
                using (DebugGui.Vertical())
                {
                    DebugGui.Label("frame");
                    DebugGui.Label("objects");
                }
                using (DebugGui.Vertical())
                {
                    // The time is in seconds, so 0.016 is shown as 16 ms.
                    DebugGui.Label($"{Time.UnscaledDelta * 1000:0} ms");
                    DebugGui.Label(Scenes.Roots.Count.ToString());
                }
            }
        }
    }
}

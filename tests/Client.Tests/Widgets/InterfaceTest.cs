/*
 * Prepares what tests of dialogs, tips and pop-up labels need: a lasting interface root and an
 * asset service that finds a few minimal templates. The constructor makes the root, writes the
 * templates into bundle folders, whose Finish calls record them in one version table, and starts
 * the service on that table. Derived tests then load these assets by their usual paths and place
 * them under Root.
 */
using System.Collections.Concurrent;
using Engine;
using Engine.Tests;
using kq.res;

/// <summary>The interface root and the asset service, with a few bare templates.</summary>
public abstract class InterfaceTest : GameTest
{
    /// <summary>
    /// Holds just the objects the component's references point to; an id without its object would
    /// leave a reference unresolved.
    /// </summary>
    const string Dialog = """
        <object name="Box" rect="c 0,0 10x10">
          <ConfirmDialogBox continueBtn="#ok.Button" cancelBtn="#no.Button" contentText="#text.Text" continueText="#ok.Text" cancelText="#no.Text" titleText="#title.Text"/>
          <object name="ok" id="ok" rect="c 0,0 10x10"><Text/><Button/></object>
          <object name="no" id="no" rect="c 0,0 10x10"><Text/><Button/></object>
          <object name="text" id="text" rect="c 0,0 10x10"><Text/></object>
          <object name="title" id="title" rect="c 0,0 10x10"><Text/></object>
        </object>
        """;
    /// <summary>
    /// The row is inactive because it is the pattern for the tips, not a tip itself.
    /// </summary>
    const string Tips = """
        <object name="Tips" rect="c 0,0 10x10">
          <Canvas referenceHeight="720"/><LableTips2 mode="#row" root="#rows"/>
          <object name="Rows" id="rows" rect="fill 0,0,0,0">
            <object name="Row" id="row" active="false" rect="c 0,0 10x10"><TipsItem txt="#text.Text"/>
              <object name="text" id="text" rect="c 0,0 10x10"><Text/></object>
            </object>
          </object>
        </object>
        """;
    const string Pop = """<object name="Pop" id="root" rect="c 0,0 10x10"><LableUIPop txt="#root.Text"/><Text/></object>""";

    protected Transform Root => UGUIUtil.AddCommonRoot()!;

    protected InterfaceTest()
    {
        GameObject.NewElement("UIRoot", new GameObject("Root").Transform).AddComponent<Canvas>().ReferenceHeight = 640;
        // The top object is the one kept, which keeps the canvas below it through scene loads.
        GameObject.DontDestroyOnLoad(GameObject.Find("/Root")!);

        var ui = new BundleFolder("ui");
        ConcurrentDictionary<string, VerData> versions = [];
        Add("prefab/commondialog/", "ConfirmDialogBox02", Dialog);
        Add("prefab/common/", "LableTips2", Tips);
        Add("prefab/common/", "LableUIPop", Pop);
        ui.Finish(versions);
        new BundleFolder("res")
            .Add(
                "effect/e_ui_dianji.vaskel",
                [],
                m => m.Add("E_UI_dianji", "template", "<template><object name=\"Tap\"><ParticleSystem/></object></template>")
            )
            .Finish(versions);
        // The table has to be filled and handed over before the service starts.
        AssetLoader2.dbVer = versions;
        NoDestroyRoot.Add(StartAssets().GameObject);

        // The bundle's path is in lower case, while the asset inside keeps the name as given.
        void Add(string folder, string name, string template) =>
            ui.Add(folder + name.ToLowerInvariant() + ".vaskel", [], m => m.Add(name, "template", "<template>" + template + "</template>"));
    }
}

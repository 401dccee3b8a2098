/*
 * Builds the world that dialog tests run in: camera, interface root, event system, template
 * bundles, Lua state and the UILayer under test. The constructor goes from scene to bundles to
 * asset loader to scripts, because each stage uses the one before. Derived tests then declare
 * controllers with the Lua function Dialog, drive them with Open and Close, and read results with
 * Window, Sees and Calls.
 */
using Engine;
using kq.res;
using Scripting;

namespace Client.Tests.UI;

/// <summary>An interface root, scripts, and the dialog service with its window stack.</summary>
public abstract class PanelTest : GameTest
{
    protected readonly UILayer layer;
    protected readonly LuaManager lua;
    protected readonly AssetLoader2 loader;
    protected readonly Transform root;

    /// <param name="templates">Each template's path, and what stands below its root object; or the whole template.</param>
    protected PanelTest(params (string Path, string Content)[] templates)
    {
        new GameObject("Main Camera").AddComponent<Camera>().IsMain = true;
        var ui = GameObject.NewElement("UIRoot", new GameObject("Root").Transform);
        ui.AddComponent<Canvas>();
        ui.AddComponent<GraphicRaycaster>();
        new GameObject("EventSystem").AddComponent<EventSystem>();

        var bundles = new BundleFolder("ui", loose: true);
        foreach (var (path, content) in templates)
        {
            // The root object is named after the last segment, while the bundle path is the whole
            // path in lower case: a/Deep gives Deep in prefab/a/deep.vaskel.
            string name = path[(path.LastIndexOf('/') + 1)..];
            bundles.Add(
                "prefab/" + path.ToLowerInvariant() + ".vaskel",
                [],
                m =>
                    m.Add(
                        name,
                        "template",
                        content.StartsWith("<template>")
                            ? content
                            : $"<template><object name=\"{name}\" id=\"root\" rect=\"fill 0,0,0,0\">{content}</object></template>"
                    )
            );
        }
        bundles.Finish();
        new BundleFolder("res", loose: true).Finish();
        AssetLoader2.debugRes = true;
        loader = StartAssets();
        loader.GameObject.AddComponent<Timer2Runner>();
        lua = loader.GameObject.AddComponent<LuaManager>();
        // This and the log filter are static, so Dispose sets both back for the tests that follow.
        LuaManager.logMisses = false;
        Log.Filter = LogFilter.ErrorsOnly;
        layer = new UILayer();
        _ = new UIController { uiLayer = layer, binder = new Context() };
        root = UGUIUtil.AddCommonRoot()!;
        // Dialog('a/B', ...) fills the global BCtrl and the preload entry ctrl.a.BCtrl. Names that
        // share a last segment therefore share one table. The rawget check lets the test's own
        // functions win over the defaults.
        Do(
            """
            calls = {}
            -- a dialog with settings and, if wanted, functions of its own
            function Dialog(name, settings, own)
              local class = name:match("[^/]+$") .. "Ctrl"
              local function note(what) return function() calls[#calls + 1] = name .. "." .. what end end
              _G[class] = own or {}
              setmetatable(_G[class], { __index = { CanOpen = function() return true end } })
              for k, v in pairs { GetConfig = function() return settings end, CanOpen = function() return true end, OnCreate = note "OnCreate", OnHide = note "OnHide" } do
                if rawget(_G[class], k) == nil then rawset(_G[class], k, v) end
              end
              package.preload["ctrl." .. name:gsub("/", ".") .. "Ctrl"] = function() return true end
            end
            """
        );
    }

    public override void Dispose()
    {
        LuaManager.logMisses = true;
        Log.Filter = LogFilter.Everything;
        base.Dispose();
    }

    /// <summary>Runs a chunk with these arguments and returns all results as text.</summary>
    protected string Do(string code, params object[] args)
    {
        // The wrapping function makes the arguments available as the vararg, and the line break
        // before end keeps a trailing Lua comment from swallowing it.
        using var chunk = (LuaFunctionRef)lua.luaState!.Run($"return function(...) {code}\nend", "=test")![0]!;
        return string.Join(' ', chunk.Call(args) ?? []);
    }

    /// <summary>Returns what the dialogs' scripts heard since the last call.</summary>
    protected string Calls() => Do("local c = table.concat(calls, ' ') calls = {} return c");

    protected static void Open(string name, ShowDialogData? request = null) => Messenger.Broadcast(UIEventType.SHOW_DIALOG, name, request);

    protected static void Close(string name) => Messenger.Broadcast(UIEventType.HIDE_LUA_DIALOG, name);

    protected UIBase? Window(string name) => layer.getUICtrl(name)?.window;

    /// <summary>
    /// False for an unknown name too, because the pattern does not match null.
    /// </summary>
    protected bool Sees(string name) => Window(name) is { visible: true };
}

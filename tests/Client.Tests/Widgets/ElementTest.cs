using System.Numerics;
using System.Text;
using Client.Tests.Script;
using Engine;

/// <summary>An interface whose units are the screen's pixels, counted from its centre; with pointer events and scripts.</summary>
public abstract class ElementTest : ScriptTest
{
    protected const float Frame = 0.02f;
    protected static readonly Vector2 ScreenCenter = new(640, 360);

    protected readonly Camera uiCamera;
    protected readonly Transform root;

    protected ElementTest()
    {
        uiCamera = new GameObject("CameraUI").AddComponent<Camera>();
        uiCamera.Orthographic = true;
        uiCamera.OrthographicSize = 360;
        uiCamera.CullingMask = 1 << Layers.UI;
        uiCamera.Transform.Position = new(0, 0, -100);
        var canvas = GameObject.NewElement("UIRoot", new GameObject("Root").Transform).AddComponent<Canvas>();
        canvas.GameObject.Layer = Layers.UI;
        canvas.GameObject.AddComponent<GraphicRaycaster>();
        canvas.Camera = uiCamera;
        canvas.PlaneDistance = 100;
        canvas.ReferenceHeight = 720;
        root = canvas.Transform;
        new GameObject("EventSystem").AddComponent<EventSystem>();
        Frames();
    }

    /// <summary>
    /// Shows a copy of a template and runs its first frame. Scripts know the copy's first component of this class as "it".
    /// </summary>
    protected T Show<T>(string objects)
        where T : Component
    {
        var template = Templates.Read("test", Encoding.UTF8.GetBytes($"<template>{objects}</template>"))!;
        var found = GameObject.Instantiate(template, root).GetComponentInChildren<T>(true)!;
        Give("it", found);
        Frames();
        return found;
    }

    /// <summary>Shows one element in the middle of the screen.</summary>
    protected T Element<T>(string components, string size = "100x100")
        where T : Component => Show<T>($"""<object name="element" id="root" rect="c 0,0 {size}">{components}</object>""");

    protected void Give(string name, object value)
    {
        using var globals = (Scripting.LuaTableRef)lua.luaState!.Run("return _G")![0]!;
        globals.Set(name, value);
    }

    /// <summary>Returns a function that tells what scripts have heard of these events since it was last asked.</summary>
    protected Func<string> Listen(params string[] events)
    {
        Do("heard = {}");
        foreach (string name in events)
            Do(
                $$"""
                LuaMessenger.AddListener("{{name}}", function(...)
                  local words = { ("{{name}}"):gsub("SmallMap_", "") }
                  for i, value in ipairs { ... } do words[i + 1] = type(value) == "number" and ("%.2f"):format(value) or tostring(value) end
                  heard[#heard + 1] = table.concat(words, " ", 1, select("#", ...) + 1)
                end)
                """
            );
        return () => Do("local all = table.concat(heard, ', ') heard = {} return all");
    }

    protected static void Frames(int count = 1)
    {
        for (int i = 0; i < count; i++)
            World.Step(Frame);
    }

    protected static void Click(Vector2 at)
    {
        PushedInput.Click(ScreenCenter + at);
        Frames(3);
    }

    /// <summary>Presses at the first point, moves through the others, a frame each, and releases.</summary>
    protected static void Drag(params Vector2[] way)
    {
        PushedInput.Button(ScreenCenter + way[0], true);
        Frames();
        foreach (var point in way[1..])
        {
            PushedInput.Move(ScreenCenter + point);
            Frames();
        }
        PushedInput.Button(ScreenCenter + way[^1], false);
        Frames(2);
    }

    /// <summary>Returns what the element draws, three vertices a triangle.</summary>
    protected static List<UiVertex> TrianglesOf(Graphic graphic)
    {
        var spy = graphic.GameObject.GetOrAdd<MeshSpy>();
        graphic.Rebuild();
        return spy.Triangles;
    }

    protected static void AssertNear(Vector2 expected, Vector2 actual) =>
        Xunit.Assert.True(Vector2.Distance(expected, actual) < 0.01f, $"expected {expected}, got {actual}");

    sealed class MeshSpy : Component, IMeshModifier
    {
        public readonly List<UiVertex> Triangles = [];

        public void ModifyMesh(UiMesh mesh) => mesh.GetTriangleStream(Triangles);
    }
}

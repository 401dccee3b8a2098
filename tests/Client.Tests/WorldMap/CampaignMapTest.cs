/*
 * Builds the scene that the campaign map tests share, with ways to drive and read it. The
 * constructor installs small made-up assets, wires a scroll view, map controller and item manager
 * around one camera, and then loads script helpers. A derived test calls the script function
 * open() to fill the map, pushes input or script calls, lets frames pass, and reads Centre, Depth
 * or Heard. Positions count from the middle of the map, so its height of 4000 reaches from -2000
 * to 2000.
 */
using System.Numerics;
using Client.Tests.Script;
using Engine;
using Engine.Tests;
using kq.res;
using Xunit;

namespace Client.Tests.WorldMap;

/// <summary>
/// A campaign map of 6000 x 4000 under a perspective camera, known to scripts as "map" and "items". describe() gives the table of its
/// cities: 1 is the main one, 3 is famous and has a territory of two hexagons. Frames take 50 ms.
/// </summary>
public abstract class CampaignMapTest : ScriptTest
{
    protected static readonly Vector2 Middle = new(Screen.Width / 2, Screen.Height / 2);
    protected static readonly Color Plain = new(0, 0, 1, 1);
    protected static readonly Color Marked = new(1, 0, 0, 1);

    const string Figure = """<template><object name="hero"><SpriteRenderer/><F2Animation/></object></template>""";

    /// <summary>
    /// These are script globals, so later Do calls can use them. row() fills missing columns with
    /// empty strings and keeps the rest: city { id = 3 } also gets param1 = "". note() looks up
    /// heard only when its function is called, which lets Heard() put an empty table in its place.
    /// open() hands over the data and the prefabs before LoadAll and Init.
    /// </summary>
    const string Helpers = """
        map, items = GameObject.Find("map"):GetComponent(MapController), GameObject.Find("map"):GetComponent(BigMapItemManager)
        data = kq.bigmap.BigMapData.Instance
        BigMapItemManager.isShowName = true
        heard = {}
        function note(name) return function() heard[#heard + 1] = name end end
        function row(texts, fields)
          for key in texts:gmatch("%S+") do fields[key] = fields[key] or "" end
          return fields
        end
        function city(fields)
          return row("subZonePos cityPos cityNameBgPos cityNamePos param1 param2 road1Pos road2Pos road3Pos road4Pos imgName", fields)
        end
        function effect(fields) return row("name pos effectParam isReversal effectParam2", fields) end
        function describe()
          return {
            mapCfg = row("name gotoDir description",
              { image = "m", width = 6000, height = 4000, minRatio = 1000, initRatio = 1000, maxRatio = 2000, speed = 100, modelsize = 2 }),
            mapSortCfg = row("ptChapterSort jyChapterSort fightSort", { cityId = 1 }),
            cityCfg = { city { id = 1, cityType = 1, cityPos = "0,0" }, city { id = 3, cityType = 3, cityPos = "200,0", cellPosX = 200 } },
          }
        end
        function open(description)
          data:InitMapData(description or describe())
          for _, kind in ipairs { 1, 3 } do items:PreLoadPrefab(kind, GameObject.Find("marker")) end
          items:PreLoadPrefab(8, GameObject.Find("marker"))
          items:PreLoadPrefab(9, GameObject.Find("piece"))
          for kind = 1, 3 do
            items:PreLoadStartLuaFunc(kind, nil)
            items:PreLoadOverLuaFunc(kind, nil)
          end
          items:LoadAll()
          items:Init()
        end
        """;

    protected readonly MapController map;
    protected readonly BigmapScrollRect view;
    protected readonly Camera camera;

    protected CampaignMapTest()
    {
        InstallContent();
        new GameObject("events").AddComponent<EventSystem>();
        // open() looks up these two objects by name as prefabs, so they must exist before it runs.
        GameObject.NewElement("marker");
        GameObject.NewElement("piece").AddComponent<RawImage>();
        camera = new GameObject("camera").AddComponent<Camera>();
        camera.Far = 2000;
        camera.Transform.LocalPosition = new Vector3(0, 0, -950);

        var root = GameObject.NewElement("map");
        // The root stays off until the references below are set, so that nothing which runs on
        // activation meets a half-wired map.
        root.SetActive(false);
        var canvas = root.AddComponent<Canvas>();
        canvas.WorldSpace = true;
        canvas.Camera = camera;
        root.AddComponent<GraphicRaycaster>();
        map = root.AddComponent<MapController>();
        var items = root.AddComponent<BigMapItemManager>();
        items.cam = camera;
        items.cellColor1 = Plain;
        items.cellColor2 = Marked;

        map.bigmapScroll = view = GameObject.NewElement("view", root.Transform).AddComponent<BigmapScrollRect>();
        view.GameObject.AddComponent<BigMapRpgMono>().mapController = map;
        view.View.SizeDelta = Vector2.Zero;
        view._camera = camera;
        map.Background = GameObject.NewElement("ground", view.Transform).AddComponent<RawImage>();
        // The ground is the scrolled content itself, and the four layers below hang from it, so
        // they move and scale with the map.
        view.Content = map.Background.Rect;
        map.ImageRoot = GameObject.NewElement("images", view.Content);
        map.AreanRoot = GameObject.NewElement("areas", view.Content);
        map.EffectRoot = GameObject.NewElement("effects", view.Content);
        map.RpgRoot = GameObject.NewElement("figure", view.Content);
        // The small map is 10 times smaller in width but 20 times smaller in height, so swapped
        // axes show up: small (50, 50) is (500, 1000) on the map.
        map.smallWidth = 600;
        map.smallHeight = 200;
        root.SetActive(true);
        // The first helper line finds the map by name, and Find passes over inactive objects, so
        // this has to follow the activation.
        Do(Helpers);
        Pass(0.05f);
    }

    /// <summary>
    /// The scroll view holds the position of the map, which moves against the view: a map at (-500,
    /// 0) shows the point (500, 0) in the middle.
    /// </summary>
    protected Vector2 Centre => -view.GetMapPos().AsVector2();

    protected float Depth => camera.Transform.LocalPosition.Z;

    protected static void Near(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 0.5f, $"{actual} is not {expected}");

    protected void CentreOn(float x, float y)
    {
        view.ToMapPos(new Vector3(-x, -y, 0));
        Pass(0.3f);
    }

    /// <summary>Returns the names of the functions made by note(name) that were called since the last call.</summary>
    protected string Heard() => Do("local all = table.concat(heard, ', ') heard = {} return all");

    /// <summary>Presses in the middle, moves by a step in each frame, and lets go.</summary>
    protected static void Drag(Vector2 step, int frames)
    {
        PushedInput.Button(Middle, true);
        Pass(0.05f);
        for (int i = 1; i <= frames; i++)
        {
            // Each position is counted from the middle, so a step of 30 in 4 frames ends 120
            // pixels away, 0.25 s after the press.
            PushedInput.Move(Middle + step * i);
            Pass(0.05f);
        }
        PushedInput.Button(Middle + step * frames, false);
        Pass(0.05f);
    }

    void InstallContent()
    {
        // Integer division puts six corners in each hexagon: i = 7 gives param 1 and pos 7,1,0.
        var corners = Enumerable.Range(0, 12).Select(i => $"""<item param="{i / 6}" pos="{i},{i % 3},0"/>""");
        string territory = $"""
            <template><object name="3" rect="c 0,0 1x1">
              <CellImage><field name="cellPoints">{string.Concat(corners)}</field></CellImage>
            </object></template>
            """;
        AssetLoader2.debugRes = true;
        new BundleFolder("ui", loose: true)
            .Add("prefab/bigmap/cell/3.vaskel", [], m => m.Add("3", "template", territory))
            .Add("tianxiamap/m.vaskel", [], m => Enumerable.Range(1, 24).Aggregate(m, AddPiece))
            .Finish();
        new BundleFolder("res", loose: true).Add("slg/hero.vaskel", [], m => m.Add("hero", "template", Figure)).Finish();
        StartAssets();

        // Names are padded to two digits, m_01 to m_24, and start with the m that describe() gives
        // as image. Returning the maker lets Aggregate chain the calls.
        static BundleMaker AddPiece(BundleMaker bundle, int key) =>
            bundle.Add($"m_{key:00}", "texture", $"{key}.png", BundleMaker.Picture());
    }
}

/*
 * Measures a large scrolling map in its steady state, and the building of a mesh from many
 * hexagons. Frames fills the map with markers, visits all of its regions so that first-time work
 * is over, and only then times World.Step. TerritoryMesh loads its points once and times nothing
 * but Rebuild. Both place their objects in the view that NewView makes.
 */
using System.Numerics;
using Engine;

namespace Bench.Quick;

/// <summary>Frames of a campaign map with 600 markers that have all been seen, and the mesh of a large territory.</summary>
internal static class CampaignFigures
{
    /// <summary>
    /// Both measurements yield nanoseconds; the divisors turn them into the unit of each figure.
    /// </summary>
    public static readonly Figure[] Figures =
    [
        new("campaign map: a frame standing still", 6, "µs", () => Frames(scrolls: false) / 1e3),
        new("campaign map: a frame scrolling, without loads", 0.16, "ms", () => Frames(scrolls: true) / 1e6),
        new("campaign map: the mesh of 200 hexagons with borders", 0.2, "ms", TerritoryMesh),
    ];

    static Reading Frames(bool scrolls)
    {
        var view = NewView();
        var map = view.GameObject.AddComponent<MapController>();
        map.bigmapScroll = view;
        var items = view.GameObject.AddComponent<BigMapItemManager>();
        items.cam = view.Cam;
        BigMapPrefabPool.Instance.Init();
        items.PreLoadPrefab((int)BigMapItemManager.PrefabType.Famous, GameObject.NewElement("marker").AddComponent<RawImage>().GameObject);
        // City markers get no Lua functions, so no script work enters the figure.
        items.PreLoadStartLuaFunc((int)BigmapItem.ItemType.City, null);
        items.PreLoadOverLuaFunc((int)BigmapItem.ItemType.City, null);
        // The markers form a grid of 30 columns and 20 rows, 200 apart and centred on the ground.
        // Marker 31 is in column 1 of row 1, at -2700, -1700; the last one is at 2900, 1900.
        for (int i = 0; i < 600; i++)
            items.CreateItem(
                BigmapItem.ItemType.City,
                BigMapItemManager.PrefabType.Famous,
                view.Content,
                i % 30 * 200 - 2900,
                i / 30 * 200 - 1900,
                null,
                null,
                null
            );
        items.Init();
        // A hundred frames at each corner and then at the centre let the markers come into view
        // and finish their loading before the timing starts. The default vector is the centre,
        // where the measurement begins.
        foreach (var corner in (Vector3[])[new(-1500, -1000, 0), new(1500, -1000, 0), new(1500, 1000, 0), new(-1500, 1000, 0), default])
        {
            CentreOn(corner);
            for (int frame = 0; frame < 100; frame++)
                World.Step(1 / 30f);
        }

        return Figure.Nanoseconds(n =>
        {
            while (n-- > 0)
            {
                // n falls by one per pass, so the target alternates between x = 1 and x = 0. The
                // map moves in each frame but stays near the centre, where no new markers appear.
                if (scrolls)
                    CentreOn(new Vector3(n % 2, 0, 0));
                World.Step(1 / 30f);
            }
        });

        // The point is given in the ground's own coordinates and turned into world space at each
        // call, since the ground itself may have moved.
        void CentreOn(Vector3 point) => map.toPos(view.Content!.TransformPoint(point));
    }

    static BigmapScrollRect NewView()
    {
        var canvas = GameObject.NewElement("map").AddComponent<Canvas>();
        canvas.WorldSpace = true;
        canvas.Camera = new GameObject("camera").AddComponent<Camera>();
        canvas.Camera.Transform.LocalPosition = new Vector3(0, 0, -950);
        var view = GameObject.NewElement("view", canvas.Transform).AddComponent<BigmapScrollRect>();
        view._camera = canvas.Camera;
        view.Content = GameObject.NewElement("ground", view.Transform).Rect!;
        view.Content.SizeDelta = new Vector2(6000, 4000);
        return view;
    }

    /// <summary>Times the rebuild of a territory's mesh. Every hexagon has two border strips, as in a long and ragged territory.</summary>
    static Reading TerritoryMesh()
    {
        // The corners run clockwise from the left one, around a hexagon 174 wide and 100 high.
        Vector3[] corners = [new(-87, 0, 0), new(-44, 50, 0), new(44, 50, 0), new(87, 0, 0), new(44, -50, 0), new(-44, -50, 0)];
        var image = CellImage.Create(GameObject.NewElement("territory", NewView().Content));
        for (int cell = 0; cell < 200; cell++)
        {
            // The step of 131 is 87 + 44, and odd cells sit 50 higher, so neighbours share a
            // slanted side: corner 44, 50 of cell 0 is the left corner of cell 1, whose centre is
            // 131, 50.
            var centre = new Vector3(cell * 131, cell % 2 * 50, 0);
            foreach (var corner in corners)
                image.LoadIdxPoint(cell, centre + corner);
            image.LoadIdxRangePoint(cell, 2, centre, Color.White, Color.White);
            image.LoadIdxRangePoint(cell, 5, centre, Color.White, Color.White);
        }
        image.LoadAllIdxPoints();
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                    image.Rebuild();
            }) / 1e6;
    }
}

using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

/// <summary>A scene of list widgets without content or scripts: its item template is made here and handed to the pool.</summary>
abstract class ListScene : GalleryScene
{
    protected const string Item = "gallery/Item";

    protected RectTransform Root { get; private set; } = null!;

    /// <summary>The item template: a card with a label.</summary>
    protected GameObject Template { get; private set; } = null!;

    public sealed override void Build()
    {
        Root = Open();
        var shelf = GameObject.NewElement("Templates");
        shelf.SetActive(false);
        Template = Box(shelf.Transform, "Item", 0, 0, 100, 50, Gold).GameObject;
        Template.AddComponent<LayoutElement>();
        Template.AddComponent<Card>();
        Label(Template.Transform, "", 0, 0, 100, 50, 20, alignment: TextAlignment.MiddleCenter).Rect.Stretch();
        UIModelPool.Dispose();
        UIModelPool.GetInst().AddPrefab("prefab/gallery/item.vaskel", Template);
        Fill();
    }

    protected abstract void Fill();

    /// <summary>A masked window on a sheet with a caption.</summary>
    protected RectTransform Window(string caption, float x, float y, float width, float height)
    {
        var sheet = Box(Root, caption, x, y, width + 20, height + 54, Paper);
        Label(sheet.Transform, caption, 12, 6, width, 34, 18, Red);
        var window = Element(sheet.Transform, "Window", 10, 44, width, height);
        window.GameObject.AddComponent<Empty4Raycast>();
        window.GameObject.AddComponent<RectMask>();
        return window;
    }

    /// <summary>Makes a window scroll along one axis, with a content that is as long as its layout asks.</summary>
    protected static T Scroll<T>(RectTransform window, RectAxis axis)
        where T : ScrollView, new()
    {
        var view = window.GameObject.AddComponent<T>();
        view.Content = Element(window, "Content", 0, 0, window.Size.X, window.Size.Y);
        view.Horizontal = axis == RectAxis.Horizontal;
        view.Vertical = !view.Horizontal;
        var fitter = view.Content.GameObject.AddComponent<ContentSizeFitter>();
        if (view.Horizontal)
            fitter.HorizontalFit = FitMode.PreferredSize;
        else
            fitter.VerticalFit = FitMode.PreferredSize;
        return view;
    }

    protected static UIList ListOn(RectTransform content, Vector2 cell)
    {
        var list = content.GameObject.AddComponent<UIList>();
        list.prefab = Item;
        (list.pWide, list.pHigh) = (cell.X, cell.Y);
        return list;
    }

    /// <summary>Stands in for the item's script: shows the number of its slot, its name, or its element of a host-side list.</summary>
    internal sealed class Card : SelectableItemRender
    {
        string? data;

        public override void UpdateData(object? data) => this.data = data as string;

        public override int UpdateOrder => 2; // after the lists

        protected override void OnLateUpdate()
        {
            int? slot = GetComponentInParent<uiext.VirtualLayoutGroup>()?.children.FindIndex(child => child.rect == Transform);
            GetComponentInChildren<Text>()!.text = data ?? slot?.ToString() ?? Name;
            GetComponent<Image>()!.Color = selected ? Shade : Gold;
        }
    }
}

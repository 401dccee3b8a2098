/*
 * Checks how drawing orders spread: from a UICanvas to the effects registered above and below it,
 * and from an outer canvas to a RelativeCanvas within. The tests set an order, step the world
 * where the change needs a frame, and read the results.
 */
using Engine;
using kq.ui.ext;
using Xunit;

public sealed class CanvasSortingTests : GameTest
{
    [Fact]
    public void Effects_follow_their_element_and_the_last_one_takes_the_canvas_along()
    {
        var element = GameObject.NewElement("element");
        element.AddComponent<GraphicRaycaster>();
        var sorting = element.AddComponent<UICanvas>();
        var above = new GameObject("above").AddComponent<SpriteRenderer>();
        var below = new GameObject("below").AddComponent<SpriteRenderer>();
        sorting.AddDown(below.GameObject);
        sorting.sortingOrder = 200;
        Assert.Equal((199, 4), (below.SortingOrder, sorting.Layers));

        below.SortingOrder = 0;
        sorting.sortingOrder = 200;
        // Assigning an unchanged order does not touch the effects, so the 0 stays. After AddUp the
        // same number is applied again, to both.
        Assert.Equal(0, below.SortingOrder);
        sorting.AddUp(above.GameObject);
        sorting.sortingOrder = 200;
        Assert.Equal((199, 201), (below.SortingOrder, above.SortingOrder));

        World.Step(0.01f);
        sorting.overrideSorting = false;
        World.Step(0.01f);
        Assert.True(sorting.overrideSorting);

        Assert.False(sorting.claen(above.GameObject));
        // True reports that the last effect is gone, and the added components leave with it.
        Assert.True(sorting.claen(below.GameObject));
        Assert.Empty(element.GetComponents<Component>());
    }

    [Theory]
    [InlineData(5, 105)]
    [InlineData(0, 7)]
    public void A_relative_canvas_follows_the_one_around_it(int offset, int atFirst)
    {
        var outer = GameObject.NewElement("outer").AddComponent<Canvas>();
        outer.SortingOrder = 100;
        var inner = GameObject.NewElement("inner", outer.Transform).AddComponent<Canvas>();
        inner.SortingOrder = 7;
        inner.GameObject.AddComponent<RelativeCanvas>().offset = offset;
        // With no canvas around it, it must get through the step without an error.
        GameObject.NewElement("alone").AddComponent<RelativeCanvas>();
        World.Step(0.01f);
        Assert.Equal((atFirst, true), (inner.SortingOrder, inner.OverrideSorting));
        outer.SortingOrder = 300;
        World.Step(0.01f);
        Assert.Equal(300 + offset, inner.SortingOrder);
    }
}

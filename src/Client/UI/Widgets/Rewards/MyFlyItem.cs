/// <summary>
/// Lets scripts fly its object along a curve. type: 0 straight segments, 1 smooth. mode: a <see cref="PathMode"/>. easeType: an
/// <see cref="Ease"/>.
/// </summary>
[LuaVisible("MyFlyItem")]
public sealed class MyFlyItem : Component
{
    /// <summary>Flies the object along a curve in its parent's space.</summary>
    public TweenHandle MyFlyItemTween(
        Vector3 ctrl,
        Vector3 end,
        int segmentNum,
        float time,
        int type,
        int mode,
        int resulotion,
        int easeType
    )
    {
        var points = BezierUtils.GetBeizerList(Transform.LocalPosition, ctrl, end, segmentNum);
        return BezierUtils.Fly(Transform, points, time, type, mode, resulotion, easeType, local: true);
    }

    /// <summary>Flies the object along a curve in its parent's space, and destroys it when it arrives.</summary>
    public TweenHandle MyFlyItemTween2(
        Vector3 ctrl,
        Vector3 end,
        int segmentNum,
        float time,
        int type,
        int mode,
        int resulotion,
        int easeType
    ) => MyFlyItemTween(ctrl, end, segmentNum, time, type, mode, resulotion, easeType).OnEnd(DestroyObject);

    /// <summary>Flies the object along a curve in world space, and destroys it when it arrives.</summary>
    public void MyFlyItemTween3(Vector3 ctrl, Vector3 end, int segmentNum, float time, int type, int mode, int resulotion, int easeType)
    {
        var points = BezierUtils.GetBeizerList(Transform.Position, ctrl, end, segmentNum);
        BezierUtils.Fly(Transform, points, time, type, mode, resulotion, easeType, local: false).OnEnd(DestroyObject);
    }

    /// <summary>Shows the object now, and does <see cref="MyFlyItemTween2"/> after a while.</summary>
    public void MyFlyItemTween2Delay(
        Vector3 ctrl,
        Vector3 end,
        int segmentNum,
        float time,
        float delayTime,
        int type,
        int mode,
        int resulotion,
        int easeType
    )
    {
        GameObject.SetActive(true);
        MyFlyItemTween2(ctrl, end, segmentNum, time, type, mode, resulotion, easeType).Delay(delayTime);
    }

    void DestroyObject() => Destroy(GameObject);
}

/// <summary>The label of loot that waits: a speech bubble, and a number that can rise and fade.</summary>
public class DropItemPropText : Component
{
    [Authored]
    public Text? label;

    /// <summary>The speech bubble.</summary>
    [Authored]
    public GameObject? chat;

    /// <summary>The seconds of the rise.</summary>
    [Authored]
    public float duration;

    [Authored]
    public float height;

    /// <summary>Called when the number has faded.</summary>
    public Action? FinishFunc;

    TweenHandle? alphaTw;
    TweenHandle? heightTw;

    public Transform? target { get; private set; }
    public Canvas? canvas { get; private set; }

    /// <summary>Moves the label to where the canvas shows the target now.</summary>
    public void FollowTarget(Transform target, Canvas canvas)
    {
        this.target = target;
        this.canvas = canvas;
        Transform.LocalPosition = UGUIUtil.WorldPosToUGUIPos(target, canvas);
    }

    /// <summary>Shows a number other than 0, which rises from a local position and fades.</summary>
    public void PlayAnim(Vector3 pos, int num)
    {
        if (num == 0)
            return;
        label?.Content = num.ToString();
        var canvasGroup = GameObject.GetOrAdd<CanvasGroup>();
        canvasGroup.Alpha = 1;
        Transform.LocalPosition = pos;
        alphaTw?.Kill();
        heightTw?.Kill();
        alphaTw = Tween.Alpha(canvasGroup, 0.01f, duration).OnComplete(() => FinishFunc?.Invoke());
        heightTw = Tween.MoveLocalY(Transform, pos.Y + height, duration);
    }
}

/// <summary>The short move out and back by which a <see cref="UIList"/> shows that it scrolls.</summary>
sealed class ListNudge
{
    public const int ALONG_X = 0;
    public const int ALONG_Y = 1;
    public const int ALONG_Y_ONE_WAY = 2;

    TweenHandle? tweener;
    TweenHandle? tweener2;
    RectMask? mask;

    /// <summary>Switches the viewport's mask off for the first nudge, so that the rows prepared ahead are seen.</summary>
    public void LiftMaskOf(Transform? viewport)
    {
        if (mask != null)
            return;
        mask = viewport?.GameObject.GetComponent<RectMask>();
        mask?.Enabled = false;
    }

    /// <summary>Starts a nudge from the object's current position, after stopping a running nudge.</summary>
    /// <param name="endsAtZero">Whether the way back leads to local position 0 instead of where the object was.</param>
    public void Start(Transform moved, int type, float offset, float goTime, float backTime, bool endsAtZero)
    {
        tweener?.Kill();
        tweener2?.Kill();
        if (type is not (ALONG_X or ALONG_Y or ALONG_Y_ONE_WAY))
        {
            mask?.Enabled = true;
            return;
        }
        float start = type == ALONG_X ? moved.LocalPosition.X : moved.LocalPosition.Y;
        tweener = Move(start + offset, goTime).OnComplete(Return);

        void Return()
        {
            if (endsAtZero)
                tweener = Move(0, goTime);
            if (type != ALONG_Y_ONE_WAY)
                tweener2 = Move(endsAtZero ? 0 : start, backTime);
            mask?.Enabled = true;
        }

        TweenHandle Move(float to, float seconds) =>
            type == ALONG_X ? Tween.MoveLocalX(moved, to, seconds) : Tween.MoveLocalY(moved, to, seconds);
    }
}

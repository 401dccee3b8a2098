/// <summary>Lets the debug button be dragged out of the way. What a tap does is up to the panel's script.</summary>
public class DebugShowBtn : Component, IPointerDownHandler, IDragHandler, IPointerUpHandler
{
    const float CompanionDistance = 300;

    /// <summary>The object with the canvas in which the button moves; when unset, the button's parent has the canvas.</summary>
    [Authored]
    public Transform? panelTrans;

    /// <summary>An element that is dragged along with the button, on the left of the pointer.</summary>
    [Authored]
    public RectTransform? btnRoot;

    public Action? onClick;

    Canvas? myCanvas;
    bool inPress;

    /// <summary>The offset from the button to the pointer at the moment of the press.</summary>
    Vector2 offset;

    public void OnPointerDown(PointerEventData e)
    {
        inPress = true;
        if (PointerOnCanvas() is { } pointer)
            offset = pointer - Transform.LocalPosition.AsVector2();
    }

    public void OnDrag(PointerEventData e)
    {
        if (!inPress || PointerOnCanvas() is not { } pointer)
            return;
        Transform.LocalPosition = new Vector3(pointer - offset, Transform.LocalPosition.Z);
        if (btnRoot != null)
            btnRoot.LocalPosition = new Vector3(pointer.X - CompanionDistance, pointer.Y, 0);
    }

    public void OnPointerUp(PointerEventData e) => inPress = false;

    protected override void OnStart() => myCanvas = (panelTrans != null ? panelTrans : Transform.Parent)?.GameObject.GetComponent<Canvas>();

    Vector2? PointerOnCanvas() =>
        myCanvas?.GameObject.Rect is { } area && area.ScreenPointToLocal(Input.MousePosition, myCanvas.Camera, out var point)
            ? point
            : null;
}

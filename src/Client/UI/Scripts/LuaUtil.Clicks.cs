using uiext;

/// <summary>Click helpers for objects that have no <see cref="LuaBehaviour"/>.</summary>
public static partial class LuaUtil
{
    /// <summary>Sets a click callback in place of the others on the object's <see cref="EventTriggerListener"/>.</summary>
    public static void AddClickOverLay(GameObject go, LuaFunctionRef? luafunc)
    {
        EventTriggerListener.Get(go).onClick = luafunc.IsMissing(go) ? null : _ => luafunc.Invoke();
    }

    /// <summary>Adds a callback for the next click only.</summary>
    public static void AddClick(GameObject go, LuaFunctionRef? luafunc)
    {
        if (luafunc.IsMissing(go))
            return;
        var listener = EventTriggerListener.Get(go);
        listener.onClick += Once;

        void Once(GameObject _)
        {
            listener.onClick -= Once;
            luafunc.Invoke();
            luafunc.Dispose();
        }
    }

    /// <summary>Does to the object what a tap would do.</summary>
    public static void ImitateClick(GameObject? go)
    {
        if (go == null)
            return;
        var tap = new PointerEventData();
        if (go.GetComponent<PointerUpDownListener>() is { } upDown)
        {
            Select("PointerUpDownListener");
            upDown.OnPointerDown(tap);
            upDown.OnPointerUp(tap);
            return;
        }
        if (go.GetComponent<ClickListener>() is { } click)
        {
            Select("ClickListener");
            click.OnPointerClick(tap);
        }
        if (go.GetComponent<SelectListener>() is { } select)
        {
            Select("SelectListener");
            select.OnPointerUp(tap);
            return;
        }
        Select("submitHandler");
        EventSystem.Execute<ISubmitHandler>(go, tap, static (handler, e) => handler.OnSubmit(e));

        void Select(string receiver)
        {
            LoggerHelper.Debug($"++++++++++++ ImitateClick {receiver} : {go.Name}");
            if (EventSystem.Current is { } events)
                events.Selected = go;
        }
    }
}

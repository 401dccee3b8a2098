using kq.res;

/// <summary>Confirm dialogs, floating tips, and the error line of the start-up screen.</summary>
[LuaVisible("MessageBox")]
public static class MessageBox
{
    const string DIALOG = "commondialog/ConfirmDialogBox02";
    const string INFORMATION = "commondialog/ConfirmDialogBox03";
    const string OK = "确定";
    const string CANCEL = "取消";
    const int ORDER = 1001;
    const int KEPT_TIPS = 100;

    static readonly Vector3 place = new(0, 0, -2000);
    static readonly Vector3 singleButton = new(3.15f, -58, 0);

    /// <summary>The last texts shown, oldest first, until scripts take them out.</summary>
    static readonly List<string> labeltipslist = [];
    static readonly List<GameObject> lables = [];

    static ConfirmDialogBox? confirmDialogBox;
    static LableTips2? labelTips2;
    static LableTips? labelTips;
    static Text? errorCode;

    /// <summary>
    /// Shows a dialog with one button above all windows, in place of the last such dialog. Returns the holder in which the dialog will
    /// appear.
    /// </summary>
    public static GameObject ShowOK(string info, Action<object?>? okEvent, object? param, Action<object?>? cancelEvent)
    {
        LoggerHelper.Debug("loading messagebox ");
        var holder = GameObject.NewElement("messagebox");
        UGUIUtil.AddToCommonRoot(holder); // at once: scenes may change before the dialog is there
        holder.Rect!.Stretch();
        Load(
            DIALOG,
            dialog =>
            {
                Close();
                confirmDialogBox = dialog;
                Fill(dialog, info, okEvent, param, cancelEvent, OK, "");
                UseOneButton(dialog);
                Put(dialog, AboveWindows ?? ORDER);
                dialog.Transform.SetParent(holder.Transform, true);
            }
        );
        return holder;
    }

    /// <summary>Shows a longer text with one button. The first argument is not shown.</summary>
    public static void ShowContext(string info, string context)
    {
        LoggerHelper.Debug("loading messagebox ");
        Load(
            INFORMATION,
            dialog =>
            {
                Fill(dialog, context, null, null, null, OK, "");
                UseOneButton(dialog);
                Put(dialog, Math.Max(ORDER, AboveWindows ?? 0));
                UGUIUtil.AddToCommonRoot(dialog.GameObject);
            }
        );
    }

    public static void ShowOKCancel(string info, Action<object?>? okEvent, object? param, Action<object?>? cancelEvent)
    {
        LoggerHelper.Debug("loading messagebox ");
        showdialogwithbtnstr(info, okEvent, param, cancelEvent, OK, CANCEL, null);
    }

    public static void ShowOKCancelWithBtnStr(
        string info,
        Action<object?>? okEvent,
        object? param,
        Action<object?>? cancelEvent,
        string okBtnStr,
        string cancleBtnStr
    ) => showdialogwithbtnstr(info, okEvent, param, cancelEvent, okBtnStr, cancleBtnStr, null);

    /// <summary>
    /// Shows a question; <paramref name="loadedEvent"/> gets the dialog's object and its text label once the dialog is loaded.
    /// </summary>
    public static void ShowOKCancelWithBtnStr2(
        string info,
        Action<object?>? okEvent,
        object? param,
        Action<object?>? cancelEvent,
        string okBtnStr,
        string cancleBtnStr,
        Action<object?[]>? loadedEvent
    ) => showdialogwithbtnstr(info, okEvent, param, cancelEvent, okBtnStr, cancleBtnStr, loadedEvent);

    /// <summary>The dialog of <see cref="ShowOK"/>; made now, without texts, when there is none.</summary>
    public static ConfirmDialogBox GetConfirmDialogBox
    {
        get
        {
            if (confirmDialogBox != null)
                return confirmDialogBox;
            confirmDialogBox = LoadNow<ConfirmDialogBox>(DIALOG);
            confirmDialogBox.Transform.LocalPosition = place;
            return confirmDialogBox;
        }
    }

    /// <summary>Closes the dialog of <see cref="ShowOK"/>; questions stay.</summary>
    public static void Close()
    {
        if (confirmDialogBox != null)
            confirmDialogBox.Close();
        confirmDialogBox = null;
    }

    /// <summary>Removes the dialog, the error line and the tips at the end of a run.</summary>
    internal static void Reset()
    {
        Close();
        showErrorCode("");
        labeltipslist.Clear();
        lables.Clear();
        EngineObject.Destroy(labelTips?.GameObject);
        EngineObject.Destroy(labelTips2?.GameObject);
        labelTips = null;
        labelTips2 = null;
    }

    /// <summary>Shows a tip: a text that floats up and fades.</summary>
    public static void ShowLableTips(string str)
    {
        if (labeltipslist.Count == KEPT_TIPS)
            labeltipslist.RemoveAt(0);
        labeltipslist.Add(str);
        GetLableTips2.ShowTips(str);
    }

    public static void removeLableTips(string str) => labeltipslist.Remove(str);

    /// <summary>Shows the tip for a result that the server sent by number.</summary>
    public static void ShowResultLableTips(uint resId, object?[]? param)
    {
        string text = StringUtil.GetMsg((int)resId, param);
        ShowLableTips(text != "" ? text : "未找到结果ID：" + resId);
    }

    public static LableTips2 GetLableTips2 => labelTips2 != null ? labelTips2 : labelTips2 = LoadForGood<LableTips2>("common/LableTips2");

    /// <summary>The shared <see cref="LableTips"/>, loaded on first use. Each later read resets its label for the next text.</summary>
    public static LableTips GetLableTips
    {
        get
        {
            if (labelTips == null)
                labelTips = LoadForGood<LableTips>("common/LableTips");
            else
                labelTips.Rest();
            lables.RemoveAll(label => label == null);
            lables.Add(labelTips.GameObject);
            return labelTips;
        }
    }

    /// <summary>Sets the label of the start-up screen that <see cref="showErrorCode"/> writes to.</summary>
    public static void initErrorCode(Text? text)
    {
        if (text == null)
            return;
        errorCode = text;
        text.GameObject.SetActive(false);
    }

    public static void showErrorCode(string codemsg)
    {
        if (errorCode == null)
            return;
        errorCode.GameObject.SetActive(codemsg != "");
        if (codemsg != "")
            errorCode.text = codemsg;
    }

    public static void showdialogwithbtnstr(
        string info,
        Action<object?>? okEvent,
        object? param,
        Action<object?>? cancelEvent,
        string okBtnStr,
        string cancleBtnStr,
        Action<object?[]>? loadedEvent
    ) =>
        Load(
            DIALOG,
            dialog =>
            {
                Fill(dialog, info, okEvent, param, cancelEvent, okBtnStr, cancleBtnStr);
                Put(dialog, Math.Max(ORDER, AboveWindows ?? 0));
                UGUIUtil.AddToCommonRoot(dialog.GameObject);
                loadedEvent?.Invoke([dialog.GameObject, dialog.contentText]);
            }
        );

    /// <summary>The sorting order right above all windows; null without a window stack.</summary>
    static int? AboveWindows => Messenger.RequireValue(UIEventType.GET_UI_TOPLAYER) is { } top ? Convert.ToInt32(top) + 1 : null;

    static void Load(string path, Action<ConfirmDialogBox> ready)
    {
        string bundle = TemplatePath.Bundle(path);
        AssetLoader2.Instance?.LoadUIAsync(
            bundle,
            TemplatePath.Last(path),
            typeof(GameObject),
            (loaded, _) =>
            {
                if (loaded is not GameObject template)
                    throw new InvalidOperationException($"no dialog {path} in {bundle}");
                var copy = GameObject.Instantiate(template);
                UIResMonitor.Hold(copy, bundle);
                ready(copy.GetComponent<ConfirmDialogBox>()!);
            }
        );
    }

    static void Fill(
        ConfirmDialogBox dialog,
        string text,
        Action<object?>? okEvent,
        object? param,
        Action<object?>? cancelEvent,
        string ok,
        string cancel
    )
    {
        dialog.SetContent(text);
        dialog.SetParameter(param);
        dialog.OnContinueAction = okEvent;
        dialog.OnCancelAction = cancelEvent;
        dialog.SetButtonLabel(ok, cancel);
        dialog.SetTitle(0);
    }

    static void UseOneButton(ConfirmDialogBox dialog)
    {
        dialog.cancelBtn.GameObject.SetActive(false);
        dialog.continueBtn.Transform.LocalPosition = singleButton;
    }

    static void Put(ConfirmDialogBox dialog, int order)
    {
        dialog.GameObject.GetOrAdd<Canvas>().SortAt(order);
        dialog.GameObject.GetOrAdd<GraphicRaycaster>();
        dialog.Transform.LocalPosition = place;
    }

    /// <summary>Returns a new copy of the template that survives scene loads, as tips must.</summary>
    static T LoadForGood<T>(string path)
        where T : Component
    {
        var made = LoadNow<T>(path);
        GameObject.DontDestroyOnLoad(made.GameObject);
        return made;
    }

    /// <summary>Returns a new copy of the template at this path; throws when there is none.</summary>
    internal static T LoadNow<T>(string path)
        where T : Component =>
        AssetLoader2.Instance?.LoadUI(TemplatePath.Bundle(path), TemplatePath.Last(path), typeof(GameObject))?.GetComponent<T>()
        ?? throw new InvalidOperationException($"no {typeof(T).Name} in {TemplatePath.Bundle(path)}");
}

/// <summary>A title, a text and two buttons. Either button closes the box after its action.</summary>
[Authored]
[LuaVisible("ConfirmDialogBox")]
public partial class ConfirmDialogBox : Component
{
    public Button continueBtn;
    public Button cancelBtn;
    public Text contentText;
    public Text continueText;
    public Text cancelText;
    public Text titleText;
    /// <summary>
    /// Read only at the click, so it can be set or replaced until then; with null the button just
    /// closes the box.
    /// </summary>
    public Action<object?>? OnContinueAction;
    public Action<object?>? OnCancelAction;
    /// <summary>
    /// Passed to whichever action runs; null unless SetParameter was called before the click.
    /// </summary>
    object? parameter;

    public void SetButtonLabel(string continueLabel, string cancelLabel)
    {
        continueText.text = continueLabel;
        cancelText.text = cancelLabel;
    }

    /// <summary>
    /// Unlike in SetTitle, 0 has no default here and is looked up like any other id.
    /// </summary>
    public void SetContent(int wordId) => SetContent(StringUtil.GetMsg(wordId));

    public void SetContent(string text) => contentText.text = text;

    /// <summary>Sets the title by its message id; 0 gives the default title.</summary>
    public void SetTitle(int wordId) => titleText.text = wordId == 0 ? "提示" : StringUtil.GetMsg(wordId);

    public void SetParameter(object? value) => parameter = value;

    public void OnContinueBtn() => End(OnContinueAction);

    public void OnCancelBtn() => End(OnCancelAction);

    /// <summary>
    /// Destroys the whole object, not just this component, so each question needs a new box.
    /// </summary>
    public void Close() => Destroy(GameObject);

    protected override void OnCreated()
    {
        continueBtn.OnClick.AddListener(OnContinueBtn);
        cancelBtn.OnClick.AddListener(OnCancelBtn);
    }

    void End(Action<object?>? action)
    {
        try
        {
            action?.Invoke(parameter);
        }
        finally
        {
            // Runs even when the action throws, so the box can't stay open; the exception still
            // reaches the caller.
            Close();
        }
    }
}

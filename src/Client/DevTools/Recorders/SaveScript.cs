/// <summary>The panel that asks under which name <see cref="AutoTest"/> saves its recording.</summary>
[Authored]
public class SaveScript : Component
{
    public InputField? inputField;
    public Button? saveBtn;
    public Button? closeBtn;

    protected override void OnStart()
    {
        saveBtn?.OnClick.AddListener(Save);
        closeBtn?.OnClick.AddListener(Hide);
    }

    void Save()
    {
        Messenger.Broadcast(AutoTest.SAVESCRIPT, inputField?.Text ?? "");
        Hide();
    }

    void Hide() => GameObject.SetActive(false);
}

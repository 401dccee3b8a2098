/// <summary>Opens the panel of sample widgets with the key Q.</summary>
public class UITest : Component
{
    static bool IsTyping => EventSystem.Current?.Selected?.GetComponent<InputField>() is { IsFocused: true };

    protected override void OnUpdate()
    {
        if (DeveloperSwitch.IsOn && Input.KeyUp(Key.Q) && !IsTyping)
            AutoTest.ShowDialog("UITest/UIDemo");
    }
}

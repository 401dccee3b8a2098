/// <summary>Opens the panel of sample widgets with the key Q.</summary>
public class UITest : Component
{
    protected override void OnUpdate()
    {
        // a Q that is typed into a field is a letter
        if (DeveloperSwitch.IsOn && Input.KeyUp(Key.Q) && !TextInput.IsActive)
            AutoTest.ShowDialog("UITest/UIDemo");
    }
}

/// <summary>
/// Gets its IUILayer by injection, so uiLayer is unusable inside the constructor.
/// </summary>
public class UIController
{
    [Inject] public IUILayer uiLayer { get; set; }
}

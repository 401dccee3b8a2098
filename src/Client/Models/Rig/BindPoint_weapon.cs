/// <summary>The rig of a weapon: scripts can hide its effects.</summary>
[LuaVisible("BindPoint_weapon")]
public partial class BindPoint_weapon : ModelRig
{
    bool show = true;

    public void ShowEffect(bool show)
    {
        // Without an effect array the flag keeps its value too, so hiding does not block SetScale
        // through CanScale.
        if (effectArray == null)
            return;
        this.show = show;
        foreach (var effect in effectArray)
            effect?.SetActive(show);
    }

    protected override bool CanScale => show;

    protected override void OnUpdate()
    {
        // A scaleFactor of 0 stops the following until SetScale is given a positive scale.
        if (scaleFactor > 0 && show)
            FollowScale();
    }

    protected override void OnDisabled()
    {
        ShowEffect(true);
        ForgetScale();
    }
}

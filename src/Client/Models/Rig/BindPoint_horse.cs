/// <summary>
/// The rig of a mount. A rider is attached to <see cref="role_point"/>, and must be taken off before the mount is given back.
/// </summary>
[LuaVisible("BindPoint_horse")]
public partial class BindPoint_horse : ModelRig
{
    [Authored]
    public GameObject? role_point;

    /// <summary>The rider; looked up at the first walk when nobody has set it.</summary>
    public BindPoint? role;

    /// <summary>A shadow setting that only scripts read.</summary>
    [Authored]
    public bool isShadowH = true;

    [Callable]
    public void findBind() => role_point = RigSearch.Find("z_horse_point", Transform);

    /// <summary>
    /// Plays "walk" or "relax", the only states of a mount. The index is ignored; the signature matches
    /// <see cref="BindPoint.changeState"/>.
    /// </summary>
    public void changeState(string state, int index = 0)
    {
        if (state == "walk")
            walk();
        else if (state == "relax")
            relax();
    }

    /// <summary>Starts or stops walking, and the rider with it.</summary>
    [Callable]
    public void walk()
    {
        bool walks = Toggle("walk");
        if (role == null)
            role = GetComponentInChildren<BindPoint>();
        role?.horseTowalk(walks);
    }

    public void roleTowalk(bool bo) => aim?.SetBool("walk", bo);

    [Callable]
    public void relax() => aim?.SetTrigger("relax");

    /// <summary>Forgets the rider: the next owner's mount must not move the last owner's rider.</summary>
    [Callable, LuaHidden]
    public void OnDespawn() => role = null;
}

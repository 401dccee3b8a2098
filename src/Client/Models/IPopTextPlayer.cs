namespace kq.anim;

/// <summary>Floating combat texts. Scripts reach the methods that need a table row through the battle's facade.</summary>
[LuaVisible("IPopTextPlayer")]
public interface IPopTextPlayer
{
    /// <param name="isAdd">True for a gain, false for a loss.</param>
    void AddUIPopText(string txt, Vector3 pos, bool isAdd);

    [LuaHidden]
    void AddPopText(string txt, Vector3 pos, ColorTableConfig? cfg);

    /// <summary>Shows a text over a unit, stacked with the unit's other texts of the same font type.</summary>
    /// <param name="pos">The position in world space.</param>
    [LuaHidden]
    void AddPopTextNew(uint id, uint side, string txt, Vector3 pos, FightFloatingFontConfig? cfg);

    /// <summary>Shows or refreshes the one running total of a skill.</summary>
    /// <param name="pos">The local position below the text's anchor.</param>
    [LuaHidden]
    void AddTotalDamagePopText(Transform? _parent, uint id, string txt, Vector3 pos, FightFloatingFontConfig? cfg);

    void RemoveTotalDamagePopText();

    /// <summary>Returns every text to the pool at once.</summary>
    void DisposeAllText();

    [LuaHidden]
    Action<Transform> ReleaseCallback { set; }

    void OnPause(bool pause);

    void PreloadPopText();

    void SetBattleType(int tp);
}

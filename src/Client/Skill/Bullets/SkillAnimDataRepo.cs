namespace kq.skill.SkillAnimaShow;

/// <summary>
/// The curve records of bullets, by type. The client loads none, so a bullet with a type flies straight after an error line.
/// </summary>
public static class SkillAnimDataRepo
{
    public static readonly Dictionary<int, SkillAnimData> animDatas = [];

    public static void LoadAllAnims() { }

    public static SkillAnimData? getAnimData(int tp)
    {
        if (!animDatas.TryGetValue(tp, out var data))
            LoggerHelper.Error("failed to get anim data:" + tp);
        return data;
    }
}

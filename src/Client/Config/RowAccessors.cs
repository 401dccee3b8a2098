namespace kq.config;

// Accessors for numbered columns by their number. A column that a table lacks reads as null, 0 or "".
public partial class SkillConfig
{
    public float[]? mec(int i) => mecDict.GetValueOrDefault(i);
}

public partial class BuffConfig
{
    public int[]? mec(int i) => mecDict.GetValueOrDefault(i);
}

public partial class BuffEffectConfig
{
    public int fightId(int i) => fightIdDict.GetValueOrDefault(i);
}

public partial class DupConfig
{
    public int[]? mapnpc(int i) => mapnpcDict.GetValueOrDefault(i);
}

public partial class MapConfig
{
    public float pos(int i) => posDict.GetValueOrDefault(i);
}

public partial class SkillShowConfig
{
    public int soundDelay(int i) => soundDelayDict.GetValueOrDefault(i);
}

public partial class SoldierbaseConfig
{
    public string style(int i) => styleDict.GetValueOrDefault(i) ?? "";
}

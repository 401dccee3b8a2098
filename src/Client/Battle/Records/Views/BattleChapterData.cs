namespace kq.model;

public class BattleChapterData
{
    public List<CompainData> compains = [];

    public ChapterConfig? chapterConfig { get; set; }
}

/// <summary>A campaign as the server knows it, with its table row.</summary>
public class CompainData
{
    /// <summary>Setting it looks the row up, unless there is one.</summary>
    public t_Compain? data
    {
        get;
        set
        {
            field = value;
            if (value != null)
                compaignConfig ??= ConfigAsset.Instance.GetById<CompaignConfig>((int)value.compaignID);
        }
    }

    public CompaignConfig? compaignConfig { get; set; }
}

/// <summary>A dungeon as the server knows it, with its table row.</summary>
public class DuplicateData
{
    /// <summary>Setting it looks the row up, unless there is one.</summary>
    public t_Duplicate? data
    {
        get;
        set
        {
            field = value;
            if (value != null)
                dupConfig ??= ConfigAsset.Instance.GetById<DupConfig>((int)value.dupID);
        }
    }

    public DupConfig? dupConfig { get; set; }
}

public class DuplicateListData;

/// <summary>What sets off a dialogue in a stage of a dungeon.</summary>
[LuaVisible("DuihuaInfo")]
public class DuihuaInfo
{
    public int fubenId;
    public int eventType;
    public int stageNum;
}

public class ItemInfo
{
    public int id { get; set; }
    public int num { get; set; }
    public ItemConfig? cfg { get; set; }

    public ItemInfo Clone() => (ItemInfo)MemberwiseClone();
}

/// <summary>Gives a property of a hero its number and description.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class PropId(int id, string desc) : Attribute
{
    public int Id => id;
    public string Desc => desc;
}

/// <summary>The properties of a hero.</summary>
public class RoleProp : ICloneable
{
    public float strup;
    public float intlup;
    public float dexup;
    public uint str;
    public uint intl;
    public uint dex;
    public uint maxhp;
    public uint energy;
    public uint speed;
    public uint skillspeed;
    public float pattack;
    public float mattack;
    public float armor;
    public float marmor;
    public uint hpreg;
    public uint energyreg;
    public uint crithit;
    public uint dodge;
    public uint suck;
    public uint beheal;
    public uint mpierce;
    public uint ppierce;
    public uint hitenergy;
    public uint skilcrit;

    public object Clone() => MemberwiseClone();
}

/// <summary>A request to choose heroes for a battle.</summary>
public class SelectHeroInfo
{
    public int tp;

    /// <summary>A <see cref="CompaignData"/> or an <see cref="ArenaData"/>.</summary>
    public object? data;
    public uint[]? heros;
    public bool isDefender;

    public record struct CompaignData(ChapterConfig? chapter, CompaignConfig? comp);

    public record struct ArenaData(int defenderID, int defenderRank, List<uint>? arrDefender);
}

public class SelectHeroViewData
{
    public bool isReadyFighting;

    public t_Hero? heroData { get; set; }
    public HeroConfig? cfg { get; set; }
}

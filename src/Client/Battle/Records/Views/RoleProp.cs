namespace kq.model;

/// <summary>The properties of a hero. Nothing here uses it; the scripts compute the heroes' properties.</summary>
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

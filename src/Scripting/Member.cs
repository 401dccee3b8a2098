namespace Scripting;

/// <summary>How a member behaves for scripts. Void, One and Many are functions with no, one or several results.</summary>
public enum MemberKind
{
    Void = 0,
    One = 1,
    Many = 2,
    Property = 3,
    Constant = 4,
}

/// <summary>One member as the generated code offers it: a function, or a getter and a setter.</summary>
/// <param name="required">How many arguments the function needs, in the form that needs fewest.</param>
public readonly unsafe struct Member(MemberKind kind, delegate* <nint, int> call, delegate* <nint, int> set = null, int required = 0)
{
    public readonly MemberKind Kind = kind;
    public readonly delegate* <nint, int> Call = call;
    public readonly delegate* <nint, int> Set = set;
    public readonly int Required = required;
    public bool Found => Call != null || Set != null;
}

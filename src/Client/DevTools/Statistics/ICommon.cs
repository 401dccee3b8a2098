namespace Fight1Cmd;

public interface ICommon
{
    /// <summary>Whether both describe the same thing in two battles, so that they can be added up.</summary>
    bool IsEqual(ICommon? other);

    string Print(int depth);
}

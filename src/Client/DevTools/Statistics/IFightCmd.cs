namespace Fight1Cmd;

/// <summary>A command of a replayed battle, kept until the battle is over and is counted.</summary>
public interface IFightCmd
{
    /// <summary>The command's category.</summary>
    byte tp1 { get; set; }

    /// <summary>The command's number within its category.</summary>
    byte tp2 { get; set; }

    /// <summary>Decodes the body and closes its stream.</summary>
    void SetCmd(byte tp1, byte tp2, Stream body);

    void ImportData(ExportData data);
}

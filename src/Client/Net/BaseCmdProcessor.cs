public interface ICmdProcessor
{
    /// <summary>Handles a command; returns true when a handler ran to its end.</summary>
    bool process(BaseCmd cmd);
}

public delegate void CmdHandler<T>(T cmd);

/// <summary>The processor of one category: a handler for each number, with the message class that it takes.</summary>
public abstract class BaseCmdProcessor : ICmdProcessor
{
    readonly Dictionary<int, Action<BaseCmd>?> subFun = [];

    /// <summary>The category and number of each message that <see cref="On"/> registered.</summary>
    internal List<(uint Category, uint Number)> Messages { get; } = [];

    public bool process(BaseCmd cmd)
    {
        if (!subFun.TryGetValue((int)cmd.paramVal, out var handler))
            return false;
        CommonUtil.Verify(handler != null, "delegate should not be null:" + cmd.paramVal);
        try
        {
            handler!(cmd);
            return true;
        }
        catch (Exception e)
        {
            LoggerHelper.Error("process2 cmd error:" + e + ",cmd:" + cmd.GetType().Name, true);
            return false;
        }
    }

    /// <summary>
    /// Registers the handler of a message. Its category and number come from the class, and the connection manager has it decoded into that
    /// class on receipt.
    /// </summary>
    protected void On<T>(CmdHandler<T> handler)
        where T : ProtoMessage, new()
    {
        var sample = new T();
        Messages.Add((sample.cmdVal, sample.paramVal));
        addProcessor((int)sample.paramVal, handler);
    }

    /// <summary>Registers a handler by number alone. Nothing is decoded for it on receipt; prefer <see cref="On"/>.</summary>
    protected void addProcessor<T>(int byParam, CmdHandler<T>? handler)
        where T : BaseCmd
    {
        CommonUtil.Verify(handler != null, "delegate should not be null");
        subFun[byParam] = handler == null ? null : cmd => handler((T)cmd);
    }
}

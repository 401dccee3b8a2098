/// <summary>The publisher's account, payment and analytics services.</summary>
public interface ISDKInterface
{
    string loginUin { get; }
    string sessionId { get; }
    string extraInfo { get; }
    string biUid { get; }
    string? Channel { get; }
    string getExtendInfo(string key);
}

public class BaseSDKInterface : ISDKInterface
{
    public virtual string loginUin { get { NotBuilt.Log(); return "test"; } }
    public virtual string sessionId { get { NotBuilt.Log(); return "test"; } }
    public virtual string extraInfo { get { NotBuilt.Log(); return ""; } }
    public virtual string biUid { get { NotBuilt.Log(); return ""; } }
    public virtual string? Channel { get { NotBuilt.Log(); return null; } }
    public virtual string getExtendInfo(string key) { NotBuilt.Log(); return ""; }
}

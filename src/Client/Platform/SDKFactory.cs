public static class SDKFactory
{
    static ISDKInterface? sdk;

    public static ISDKInterface getInterface { get { NotBuilt.Log(); return sdk ??= new BaseSDKInterface(); } }
}

using Common;

namespace kq.view;

/// <summary>Hands out received commands once a frame; the application root has one.</summary>
public partial class CmdRunner : Component
{
    public ServerHandler? serverHandler;

    public override int UpdateOrder => FrameOrder.ReceivedCommands;

    protected override void OnUpdate() => serverHandler?.dispatchCmd();
}

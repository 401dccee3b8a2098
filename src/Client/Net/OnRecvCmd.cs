/// <summary>Takes every command that the frame codec has read, on the receive thread.</summary>
public delegate void OnRecvCmd(BaseCmd cmd);

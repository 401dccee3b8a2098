/// <summary>Takes every command that the codec cuts, on the receive thread.</summary>
public delegate void OnRecvCmd(BaseCmd cmd);

/// <summary>Reports the state of the walk.</summary>
public class WalkBehaviour : PlainRelay;

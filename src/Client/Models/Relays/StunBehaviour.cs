/// <summary>Reports the state of the stun.</summary>
public class StunBehaviour : PlainRelay;

/// <summary>Reports the state of the reaction to a hit.</summary>
public class HurtBehaviour : PlainRelay;

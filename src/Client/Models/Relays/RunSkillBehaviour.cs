/// <summary>Reports the state of the run of a skill.</summary>
public class RunSkillBehaviour : PlainRelay;

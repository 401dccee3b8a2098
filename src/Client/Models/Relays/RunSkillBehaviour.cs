/// <summary>Reports the animator state in which a hero runs as part of a skill.</summary>
public class RunSkillBehaviour : PlainRelay;

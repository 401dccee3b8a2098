/// <summary>
/// Reports a skill state. Nothing here uses it; controllers listen to the numbered classes below, which exist so that each state can be
/// looked up by its class.
/// </summary>
public class SkillBehaviour : StateInfoRelay;

public class SkillBehaviour1 : StateInfoRelay;

public class SkillBehaviour2 : StateInfoRelay;

public class SkillBehaviour3 : StateInfoRelay;

public class SkillBehaviour4 : StateInfoRelay;

public class SkillBehaviour5 : StateInfoRelay;

public class SkillBehaviour6 : StateInfoRelay;

/// <summary>Reports a skill state. The numbered classes exist so that a controller can look each state up by its class.</summary>
public class SkillBehaviour : StateInfoRelay;

public class SkillBehaviour1 : StateInfoRelay;

public class SkillBehaviour2 : StateInfoRelay;

public class SkillBehaviour3 : StateInfoRelay;

public class SkillBehaviour4 : StateInfoRelay;

public class SkillBehaviour5 : StateInfoRelay;

public class SkillBehaviour6 : StateInfoRelay;

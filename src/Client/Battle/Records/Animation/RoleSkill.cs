namespace kq;

public class RoleSkill;

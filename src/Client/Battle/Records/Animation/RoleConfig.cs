namespace kq;

public class RoleConfig;

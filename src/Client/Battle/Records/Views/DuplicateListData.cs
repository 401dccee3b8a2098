namespace kq.model;

public class DuplicateListData;

namespace kq.model;

/// <summary>An empty record for a list of dungeons. Nothing here uses it; the scripts keep the data of their panels.</summary>
public class DuplicateListData;

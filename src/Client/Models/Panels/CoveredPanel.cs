/// <summary>Marks a panel that another dialog covers, for the rows that come into it meanwhile: they have not heard of that.</summary>
public sealed class CoveredPanel : Component;

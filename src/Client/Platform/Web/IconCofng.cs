/// <summary>One picture of a disk cache.</summary>
/// <param name="msg">What it is asked for by.</param>
/// <param name="tm">When the service last changed it; "" where it never changes.</param>
public sealed record IconCofng(string msg, string fileName, string tm);

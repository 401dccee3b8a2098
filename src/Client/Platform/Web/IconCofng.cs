/// <summary>One picture of a disk cache.</summary>
/// <param name="msg">The key by which the picture is asked for.</param>
/// <param name="tm">When the service last changed the picture; "" for a picture that never changes.</param>
public sealed record IconCofng(string msg, string fileName, string tm);

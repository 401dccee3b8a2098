namespace Scripting;

/// <summary>
/// A host object that holds many bytes. The scripts' collector takes every host object for a few bytes, and would leave thousands of dropped
/// ones lying; it hears of the weight when a script gets such an object.
/// </summary>
public interface IWeighty
{
    int Bytes { get; }
}

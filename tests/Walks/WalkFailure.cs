namespace Walks;

/// <summary>The game is not as the walk says, or the walk cannot be read.</summary>
sealed class WalkFailure(string message) : Exception(message);

namespace Fight1Cmd;

/// <summary>
/// Carries the task of a run, on an object that goes with the current scene. The scene camera would not do: it outlives its scene, and
/// is switched off wherever a place has a camera of its own.
/// </summary>
public class BattleRunner : Component;

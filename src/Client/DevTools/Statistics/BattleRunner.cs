namespace Fight1Cmd;

/// <summary>
/// Hosts the task of a run of battles, on an object that is destroyed with the current scene. The scene camera cannot host the task: it
/// outlives its scene, and is switched off wherever a place has a camera of its own.
/// </summary>
public class BattleRunner : Component;

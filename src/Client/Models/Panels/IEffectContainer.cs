/// <summary>The owner of effects that follow panel elements. A follower reports here when its element is gone.</summary>
public interface IEffectContainer
{
    /// <summary>Removes the effect whose object has this instance id.</summary>
    void RemoveByInstanceId(int instanceId);
}

/// <summary>Copies of scene objects by the id of their template.</summary>
public interface IObjectPool
{
    GameObject? Spawn(string id);
    void AddPrefab(string id, GameObject? template);
    void Despawn(PoolGameObject? po);

    /// <summary>Tells the pool that somebody else has destroyed a copy.</summary>
    void OnDestroy(GameObject copy);
    void Clear();
    Action<string, GameObject>? OnSpawned { set; }
    Action<string, GameObject>? OnDespawned { set; }
}

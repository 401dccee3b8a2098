namespace Engine;

/// <summary>A node of a scene: a name, a place and components.</summary>
public sealed class GameObject : EngineObject
{
    /// <summary>A root of the active scene, with a plain transform.</summary>
    public GameObject(string name = "GameObject") => throw new NotImplementedException();

    /// <summary>An interface element: an object with a <see cref="RectTransform"/>.</summary>
    public static GameObject NewElement(string name, Transform? parent = null) => throw new NotImplementedException();

    /// <summary>A <see cref="RectTransform"/> for interface elements.</summary>
    public Transform Transform => throw new NotImplementedException();
    /// <summary>The transform of an interface element; null for others.</summary>
    public RectTransform? Rect => Transform as RectTransform;
    /// <summary>Render and physics layer, 0 to 31.</summary>
    public int Layer { get; set; }
    public bool ActiveSelf => throw new NotImplementedException();
    public bool ActiveInHierarchy => throw new NotImplementedException();
    public void SetActive(bool on) => throw new NotImplementedException();

    public T AddComponent<T>() where T : Component, new() => throw new NotImplementedException();
    /// <summary>By registered class name; null and one log line when unknown.</summary>
    public Component? AddComponent(string typeName) => throw new NotImplementedException();
    public T? GetComponent<T>() where T : class => throw new NotImplementedException();
    public Component? GetComponent(string typeName) => throw new NotImplementedException();
    public T? GetComponentInParent<T>() where T : class => throw new NotImplementedException();
    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class => throw new NotImplementedException();
    public T[] GetComponents<T>() where T : class => throw new NotImplementedException();
    public T[] GetComponentsInChildren<T>(bool includeInactive = false) where T : class => throw new NotImplementedException();
    public void GetComponents<T>(List<T> into) where T : class => throw new NotImplementedException();
    public void GetComponentsInChildren<T>(List<T> into, bool includeInactive = false) where T : class => throw new NotImplementedException();

    /// <summary>Calls the <see cref="CallableAttribute">callable</see> method of that name on every component; no receiver is no error.</summary>
    public void SendMessage(string name, object? arg = null) => throw new NotImplementedException();
    /// <summary>The same for this object and all below, hidden ones included.</summary>
    public void BroadcastMessage(string name, object? arg = null) => throw new NotImplementedException();

    public static GameObject Instantiate(GameObject template, Transform? parent = null, bool keepWorld = false) => throw new NotImplementedException();
    public static GameObject Instantiate(GameObject template, Vector3 position, Quaternion rotation, Transform? parent = null) => throw new NotImplementedException();

    /// <summary>Active objects only. "/A/B" starts at a root, "A/B" too; "/X" without such a root finds an active X anywhere.</summary>
    public static GameObject? Find(string nameOrPath) => throw new NotImplementedException();
    /// <summary>Keeps the object's whole root, with unchanged path, when scenes are replaced.</summary>
    public static void DontDestroyOnLoad(GameObject x) => throw new NotImplementedException();
}

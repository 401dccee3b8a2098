/// <summary>The client's long-lived singletons, each made on its first request. Singletons may refer to each other in circles.</summary>
public class Context
{
    readonly Dictionary<Type, Func<object>> make = [];
    readonly Dictionary<Type, object> made = [];

    public Context() => made[typeof(Context)] = this;

    public void Bind<T>(Func<T> create)
        where T : class => make.Add(typeof(T), create);

    public void Bind<T>()
        where T : class, new() => Bind(() => new T());

    public T Get<T>()
        where T : class => (T)Get(typeof(T));

    /// <summary>Fills the marked properties of an object that was made elsewhere.</summary>
    public void InjectInto(object target)
    {
        foreach (var property in target.GetType().GetProperties())
            if (property.IsDefined(typeof(InjectAttribute), true))
                property.SetValue(target, Get(property.PropertyType));
    }

    object Get(Type key)
    {
        if (made.TryGetValue(key, out var known))
            return known;
        if (!make.TryGetValue(key, out var create))
            throw new InvalidOperationException("nothing is bound to " + key.Name);
        // the object is stored before its properties are filled, so that circular references end
        object created = made[key] = create();
        InjectInto(created);
        return created;
    }
}

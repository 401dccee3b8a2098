namespace Engine;

/// <summary>A pool of temporary lists, for iterating over a structure that may change meanwhile. Main thread only.</summary>
internal static class Scratch<T>
{
    static readonly Stack<List<T>> free = new();

    public static List<T> Rent() => free.Count > 0 ? free.Pop() : [];

    public static void Return(List<T> list)
    {
        list.Clear();
        free.Push(list);
    }
}

using System.Globalization;
using System.Reflection;

/// <summary>
/// Sorts records in place by named properties, the most significant first; equal records keep their order. Nothing here uses it; the client
/// sorts with <c>List.Sort</c> and LINQ.
/// </summary>
public class ListSortUtil<T>(List<T> list, string[] propertyName, bool[] sortBy)
{
    public ListSortUtil(List<T> list, string[] propertyName)
        : this(list, propertyName, [.. propertyName.Select(_ => true)]) { }

    public List<T> List { get; set; } = list;
    public string[] PropertyName { get; set; } = propertyName;

    /// <summary>For each property, whether smaller values come first.</summary>
    public bool[] SortBy { get; set; } = sortBy;

    public List<T> Sort()
    {
        for (int i = 1; i < List.Count; i++)
        {
            T item = List[i];
            int place = i;
            for (; place > 0 && Compare(List[place - 1], item) < 0; place--)
                List[place] = List[place - 1];
            List[place] = item;
        }
        return List;
    }

    /// <summary>Compares two records; the result is negative when y comes first.</summary>
    public int Compare(T x, T y)
    {
        if (PropertyName.Any(string.IsNullOrEmpty))
            throw new ArgumentNullException(null, "没有指字对象的排序字段属性名!");
        var properties = PropertyName
            .Select(name => typeof(T).GetProperty(name) ?? throw new ArgumentNullException(null, "在对象中没有找到指定属性!"))
            .ToList();
        return properties.Select((property, i) => CompareOne(x, y, property, SortBy[i])).FirstOrDefault(result => result != 0);
    }

    public int CompareOne(T x, T y, PropertyInfo property, bool sortBy)
    {
        object? a = property.GetValue(x);
        object? b = property.GetValue(y);
        if (sortBy)
            (a, b) = (b, a);
        return Type.GetTypeCode(property.PropertyType) switch
        {
            TypeCode.String => string.Compare((string?)a ?? "", (string?)b ?? "", CultureInfo.CurrentCulture, CompareOptions.None),
            TypeCode.Boolean
            or TypeCode.Double
            or TypeCode.DateTime
            or TypeCode.Int16
            or TypeCode.UInt32
            or TypeCode.Int32 when !property.PropertyType.IsEnum => Comparer.Default.Compare(a, b),
            _ => 0,
        };
    }
}

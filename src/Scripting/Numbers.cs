using System.Globalization;

namespace Scripting;

/// <summary>Texts for script values and host types.</summary>
static class Numbers
{
    /// <summary>Formats a number as scripts' <c>tostring</c> does: whole numbers in full, as far as they are exact.</summary>
    public static string Text(double value) =>
        value == Math.Floor(value) && Math.Abs(value) <= 1L << 53
            ? ((long)value).ToString(CultureInfo.InvariantCulture)
            : value.ToString("G14", CultureInfo.InvariantCulture);

    public static string NameOf(Type type)
    {
        if (type == typeof(string) || type == typeof(byte[]) || type == typeof(LuaByteBufferRef))
            return "text";
        if (type == typeof(LuaFunctionRef) || typeof(Delegate).IsAssignableFrom(type))
            return "function";
        if (type == typeof(LuaTableRef))
            return "table";
        if (type.IsArray)
            return "table of " + NameOf(type.GetElementType()!);
        int arity = type.Name.IndexOf('`');
        return arity < 0 ? type.Name : type.Name[..arity];
    }
}

namespace Engine;

/// <summary>A method that may be called by name. <see cref="ArgumentType"/> is null without a parameter.</summary>
public sealed record CallableMethod(string Name, Type? ArgumentType, Func<object, object?, object?> Call)
{
    /// <summary>The form of the same name that takes a second argument: the value that a wired control reports.</summary>
    public ReportMethod? WithReport { get; init; }

    internal object? Invoke(object target, object? arg) => Call(target, Fit(arg, ArgumentType));

    internal object? Invoke(object target, object? arg, object? report) =>
        WithReport is { } m ? m.Call(target, Fit(arg, m.ArgumentType), Fit(report, m.ReportType)) : Invoke(target, arg);

    /// <summary>The argument as the method wants it: numbers are converted, a text is read as in a template, nothing becomes the type's zero.</summary>
    static object? Fit(object? arg, Type? type)
    {
        if (type == null)
            return null;
        if (type.IsInstanceOfType(arg))
            return arg;
        if (arg == null)
            return type.IsValueType ? System.Runtime.CompilerServices.RuntimeHelpers.GetUninitializedObject(type) : null;
        if (arg is string text && !type.IsPrimitive && ValueReader.TryRead(type, text, out object? value))
            return value;
        return type.IsEnum ? Enum.ToObject(type, arg) : Convert.ChangeType(arg, type);
    }
}

public sealed record ReportMethod(Type ArgumentType, Type ReportType, Func<object, object?, object?, object?> Call);

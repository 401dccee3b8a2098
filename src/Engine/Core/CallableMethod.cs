namespace Engine;

/// <summary>A method that may be called by name. <see cref="ArgumentType"/> is null without a parameter.</summary>
public sealed record CallableMethod(string Name, Type? ArgumentType, Func<object, object?, object?> Call)
{
    /// <summary>The overload that takes a second argument: the value that a wired control reports.</summary>
    public ReportMethod? WithReport { get; init; }

    internal object? Invoke(object target, object? arg) => Call(target, Fit(arg, ArgumentType));

    internal object? Invoke(object target, object? arg, object? report) =>
        WithReport is { } m ? m.Call(target, Fit(arg, m.ArgumentType), Fit(report, m.ReportType)) : Invoke(target, arg);

    /// <summary>
    /// Converts an argument to the parameter's type: numbers are converted, a text is parsed as in a template, and null becomes the type's
    /// default.
    /// </summary>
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

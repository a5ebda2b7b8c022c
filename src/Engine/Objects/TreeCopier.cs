using System.Linq.Expressions;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine.Objects;

/// <summary>Creates an inactive deep copy of an object with its descendants. References within the tree point to the copied objects.</summary>
internal sealed class TreeCopier
{
    private static readonly MethodInfo referenceCopy = Method(nameof(CopyReference));
    private static readonly MethodInfo arrayCopy = Method(nameof(CopyArray));
    private static readonly MethodInfo listCopy = Method(nameof(CopyList));
    private static readonly MethodInfo recordCopy = Method(nameof(CopyRecord));
    private static readonly MethodInfo curveCopy = Method(nameof(CopyCurve));
    private static readonly MethodInfo gradientCopy = Method(nameof(CopyGradient));
    private static TreeCopier? spare;

    private readonly Dictionary<EngineObject, EngineObject> copies = [];
    private readonly List<(Component Source, Component Copy)> components = [];

    public static GameObject Copy(GameObject source)
    {
        // A setter may itself start a copy, so each running copy needs a copier of its own.
        var copier = Interlocked.Exchange(ref spare, null) ?? new TreeCopier();
        var copy = copier.CopyShape(source);
        copier.CopyValues();
        copier.copies.Clear();
        copier.components.Clear();
        spare = copier;
        return copy;
    }

    /// <summary>Returns an expression that deep-copies a value by a copier; for plain types such as numbers, the value itself.</summary>
    public static Expression CopyOf(Expression value, Expression copier)
    {
        var type = value.Type;
        if (StoredTypes.IsPlain(type)) return value;
        if (StoredTypes.IsReference(type)) return Expression.Call(copier, referenceCopy.MakeGenericMethod(type), value);
        if (type == typeof(AnimationCurve)) return Expression.Call(copier, curveCopy, value);
        if (type == typeof(Gradient)) return Expression.Call(copier, gradientCopy, value);
        if (StoredTypes.ElementOf(type) is not { } element)
            return Expression.Call(copier, recordCopy.MakeGenericMethod(type), value);
        return Expression.Call(copier, (type.IsArray ? arrayCopy : listCopy).MakeGenericMethod(element), value);
    }

    /// <summary>Compiles the code that copies values of a type ahead of time, so that the first copy doesn't wait for it. Thread-safe.</summary>
    public static void Prepare(Type type)
    {
        if (StoredTypes.IsPlain(type) || StoredTypes.IsReference(type) || type == typeof(AnimationCurve) || type == typeof(Gradient)) return;
        if (StoredTypes.ElementOf(type) is { } element)
        {
            RuntimeHelpers.RunClassConstructor(typeof(ValueCopy<>).MakeGenericType(element).TypeHandle);
            Prepare(element);
        }
        else
        {
            TypeModel.Of(type).PrepareCopy();
        }
    }

    // ---- Object tree -----------------------------------------------------------------------------------------

    private GameObject CopyShape(GameObject source)
    {
        var copy = source.CopyWithoutValues();
        copies.Add(source, copy);
        for (int i = 0; i < source.Components.Count; i++)
        {
            var from = source.Components[i];
            var to = copy.Components[i];
            copies.Add(from, to);
            components.Add((from, to));
        }

        var transform = source.Transform;
        for (int i = 0; i < transform.ChildCount; i++)
            CopyShape(transform.GetChild(i).GameObject).Transform.AttachInactive(copy.Transform);
        return copy;
    }

    private void CopyValues()
    {
        foreach (var (source, copy) in components)
        {
            try
            {
                TypeModel.Of(source.GetType()).Copy(source, copy, this);
                copy.OnCopied(source);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, source);
            }
        }
    }

    // ---- Values that an assignment doesn't copy --------------------------------------------------------------

    private T? CopyReference<T>(T? value) where T : EngineObject =>
        value is not null && copies.TryGetValue(value, out var copy) ? (T)copy : value;

    private T[]? CopyArray<T>(T[]? values)
    {
        if (values is null) return null;
        var copy = (T[])values.Clone();
        if (ValueCopy<T>.Run is { } run)
            for (int i = 0; i < copy.Length; i++) copy[i] = run(copy[i], this);
        return copy;
    }

    private List<T>? CopyList<T>(List<T>? values)
    {
        if (values is null) return null;
        var copy = new List<T>(values);
        if (ValueCopy<T>.Run is { } run)
            for (int i = 0; i < copy.Count; i++) copy[i] = run(copy[i], this);
        return copy;
    }

    private T? CopyRecord<T>(T? value)
    {
        if (value is null) return value;

        // Throws instead of overflowing the stack when records refer to each other in a cycle.
        RuntimeHelpers.EnsureSufficientExecutionStack();
        object source = value;
        object copy = source is ValueType ? RuntimeHelpers.GetObjectValue(source) : Activator.CreateInstance(source.GetType())!;
        TypeModel.Of(source.GetType()).Copy(source, copy, this);
        return (T)copy;
    }

    private AnimationCurve? CopyCurve(AnimationCurve? curve) => curve?.Clone();

    private Gradient? CopyGradient(Gradient? gradient) => gradient?.Clone();

    private static MethodInfo Method(string name) => typeof(TreeCopier).GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic)!;

    /// <summary>Holds the compiled function that deep-copies an element of a list or array; null for plain types such as numbers.</summary>
    private static class ValueCopy<T>
    {
        public static readonly Func<T, TreeCopier, T>? Run = Compile();

        private static Func<T, TreeCopier, T>? Compile()
        {
            if (StoredTypes.IsPlain(typeof(T))) return null;
            var value = Expression.Parameter(typeof(T));
            var copier = Expression.Parameter(typeof(TreeCopier));
            return Expression.Lambda<Func<T, TreeCopier, T>>(CopyOf(value, copier), value, copier).Compile();
        }
    }
}

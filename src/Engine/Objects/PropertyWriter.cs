using System.Reflection;

namespace Engine.Objects;

/// <summary>
/// Sets a property whose type is only known at run time, through a delegate for its setter. Faster than reflection.
/// </summary>
internal abstract class PropertyWriter
{
    public abstract void Write(object owner, object? value);

    public static PropertyWriter Of(Type owner, Type type, MethodInfo setter) =>
        (PropertyWriter)Activator.CreateInstance(typeof(PropertyWriter<,>).MakeGenericType(owner, type), setter)!;
}

/// <summary>Sets one property of a type through a delegate for its setter.</summary>
/// <param name="setter">The property's setter, which may be private.</param>
internal sealed class PropertyWriter<TOwner, TValue>(MethodInfo setter) : PropertyWriter where TOwner : class
{
    private readonly Action<TOwner, TValue?> write = setter.CreateDelegate<Action<TOwner, TValue?>>();

    public override void Write(object owner, object? value) => write((TOwner)owner, value is null ? default : (TValue)value);
}

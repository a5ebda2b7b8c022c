using System.Reflection;

namespace Nimbrel.Vantkit;

/// <summary>Reads and sets a property of a record by delegates. Reflection would compile code for each property on its second use.</summary>
internal abstract class JsonProperty
{
    public abstract object? Get(JsonSerializable record);

    public abstract void Set(JsonSerializable record, object? value);

    public static JsonProperty Of(PropertyInfo property) =>
        (JsonProperty)Activator.CreateInstance(typeof(JsonProperty<,>).MakeGenericType(property.DeclaringType!, property.PropertyType), property)!;
}

internal sealed class JsonProperty<TRecord, TValue>(PropertyInfo property) : JsonProperty where TRecord : JsonSerializable
{
    private readonly Func<TRecord, TValue?> get = property.GetMethod!.CreateDelegate<Func<TRecord, TValue?>>();
    private readonly Action<TRecord, TValue?> set = property.SetMethod!.CreateDelegate<Action<TRecord, TValue?>>();

    public override object? Get(JsonSerializable record) => get((TRecord)record);

    public override void Set(JsonSerializable record, object? value) => set((TRecord)record, (TValue?)value);
}

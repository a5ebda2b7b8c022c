namespace Nimbrel.Vantkit;

/// <summary>Marks a serialized property of a kit record, and sets its name in the kit's JSON.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class WireAttribute(string key) : Attribute
{
    public string Key { get; } = key;
}

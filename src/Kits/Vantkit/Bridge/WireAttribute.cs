namespace Nimbrel.Vantkit;

/// <summary>A field of a kit record, with its name in the kit's JSON.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class WireAttribute(string key) : Attribute
{
    public string Key { get; } = key;
}

namespace Engine.Graphics;

/// <summary>A value that all shaders share, as one of them declares it.</summary>
/// <param name="Start">Where it lies in the block of all such values; -1 for a texture.</param>
/// <param name="Length">How many there are of an array; 0 for a single value.</param>
internal sealed record GlobalValue(PropertyId Id, string Type, int Start, int Length, string DefaultTexture)
{
    public bool IsTexture => Start < 0;

    public int Size { get; } = ValueWriter.SizeOf(Type);

    public bool IsInt { get; } = Type is "int" or "uint" or "bool";

    /// <summary>As the shader's code declares it.</summary>
    public string Declaration => Length > 0 ? $"{Type} {Id.Name}[{Length}]" : $"{Type} {Id.Name}";
}

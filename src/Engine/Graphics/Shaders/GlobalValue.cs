namespace Engine.Graphics;

/// <summary>A shader global, as a shader declares it.</summary>
/// <param name="Start">The offset in the uniform block of the shader globals, in bytes; -1 for a texture.</param>
/// <param name="Length">The length of an array; 0 for a single value.</param>
internal sealed record GlobalValue(PropertyId Id, string Type, int Start, int Length, string DefaultTexture)
{
    public bool IsTexture => Start < 0;

    public int Size { get; } = ValueWriter.SizeOf(Type);

    public bool IsInt { get; } = Type is "int" or "uint" or "bool";

    /// <summary>The type and name of the value in GLSL, as in "vec4 _Lights[32]".</summary>
    public string Declaration => Length > 0 ? $"{Type} {Id.Name}[{Length}]" : $"{Type} {Id.Name}";
}

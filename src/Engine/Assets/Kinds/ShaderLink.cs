using Engine.Graphics;

namespace Engine.Assets.Kinds;

/// <summary>A reference to a shader. Shaders of the engine are referred to by name only, since they always exist.</summary>
/// <param name="Number">The shader's index in <see cref="AssetLinks"/>, or -1.</param>
internal readonly record struct ShaderLink(string Name, int Number)
{
    public static ShaderLink Read(AssetData data) => new(data.Reader.ReadText(), data.ReadLink());

    public static void Write(Shader shader, AssetWriter to)
    {
        to.Data.WriteText(shader.Name);
        to.WriteLink(shader.Name.StartsWith("Engine/", StringComparison.OrdinalIgnoreCase) ? null : shader);
    }

    public Shader? Find(AssetLinks links) => links.Get<Shader>(Number) ?? Shader.Find(Name);
}

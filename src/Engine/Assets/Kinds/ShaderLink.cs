using Engine.Graphics;

namespace Engine.Assets.Kinds;

/// <summary>A reference to a shader. Those of the layer itself go by their name alone, since they are always there.</summary>
/// <param name="Number">Its number among the links, or -1.</param>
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

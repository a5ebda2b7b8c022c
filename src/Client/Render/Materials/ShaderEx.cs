using Engine.Assets;
using Engine.Graphics;

namespace KX.Utility;

/// <summary>Finds shaders by name, also those from an asset bundle.</summary>
public static class ShaderEx
{
    private static readonly List<Shader> shaders = [];

    /// <summary>Loads the shaders of a bundle, which <see cref="Find"/> searches last. They replace those of an earlier bundle.</summary>
    public static void Init(Bundle bundle)
    {
        shaders.Clear();
        bundle.LoadAll(shaders);
    }

    public static Shader? Find(string name) => Shader.Find(name) is { } found ? found : shaders.Find(shader => shader && shader.Name == name);
}

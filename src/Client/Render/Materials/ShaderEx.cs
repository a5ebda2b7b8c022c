using Engine.Assets;
using Engine.Graphics;

namespace KX.Utility;

/// <summary>Finds shaders, also those that came with a bundle.</summary>
public static class ShaderEx
{
    private static readonly List<Shader> shaders = [];

    /// <summary>Takes over the shaders of a bundle in the place of the last one's.</summary>
    public static void Init(Bundle bundle)
    {
        shaders.Clear();
        bundle.LoadAll(shaders);
    }

    public static Shader? Find(string name) => Shader.Find(name) is { } found ? found : shaders.Find(shader => shader && shader.Name == name);
}

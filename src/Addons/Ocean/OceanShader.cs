using System.Reflection;
using Engine.Graphics;

namespace Addons.Ocean;

/// <summary>The shader of the sea, an embedded resource of this assembly.</summary>
internal static class OceanShader
{
    private const string Name = "Addons/Ocean";

    public static Shader Get()
    {
        if (Shader.Find(Name) is { } known) return known;
        using var file = new StreamReader(Assembly.GetExecutingAssembly().GetManifestResourceStream("Addons.Ocean.shader")!);
        return Shader.Parse(Name, file.ReadToEnd(), static _ => null);
    }
}

using Client.Tests.Architecture;

namespace Client.Tests.Render;

/// <summary>Compiles all shaders of the game with the keywords of the world's lighting.</summary>
public sealed class ShaderTests : DrawingTest
{
    private static readonly string[] worldLight = ["_MAIN_LIGHT_SHADOWS", "_SHADOWS_SOFT", "_ADDITIONAL_LIGHTS", "FOG_LINEAR"];

    /// <summary>
    /// With these keywords, shaders pass the most values from vertices to fragments. Devices limit the number, and some shaders are near
    /// it.
    /// </summary>
    [Fact]
    public void Every_shader_compiles_with_shadows_additional_lights_and_fog()
    {
        string folder = Path.Combine(ArchitectureTests.Root(), "game/shaders");
        var refused = new List<string>();
        foreach (string file in Directory.GetFiles(folder, "*.shader", SearchOption.AllDirectories))
        {
            var shader = ReadShader(Path.ChangeExtension(Path.GetRelativePath(folder, file), null));
            foreach (var pass in shader.Passes)
            {
                ulong keywords = 0;
                for (int i = 0; i < pass.Variants.Count; i++)
                    if (worldLight.Contains(pass.Variants[i])) keywords |= 1ul << i;
                if (pass.GetProgram(keywords) is null) refused.Add($"{shader.Name}, {pass.Tag}");
            }
        }

        Assert.Empty(refused);
        Assert.Empty(errors);
    }
}

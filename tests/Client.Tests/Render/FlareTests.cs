using Engine.Rendering;
using KX.Game;

namespace Client.Tests.Render;

public sealed class FlareTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    /// <summary>The brightness of the sprites is that of the light. Without a light, they would be white.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 255)]
    public void A_lens_flare_has_the_brightness_of_its_light_as_soon_as_it_is_enabled(float intensity, byte expected)
    {
        var sun = new GameObject("sun");
        sun.SetActive(false);
        sun.AddComponent<Light>().Intensity = intensity;
        var flare = sun.AddComponent<LensFlare>();
        flare.Flares = [new FlareSettings()];
        sun.SetActive(true);
        Assert.Equal([expected, expected, expected, expected], flare.m_MeshRenderer!.Mesh!.Colors.ToArray().Select(static color => color.R));
    }
}

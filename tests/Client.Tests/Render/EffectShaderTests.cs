/*
 * Checks how the glow shader dissolves and clips an effect. A white square in front of a black
 * background fills the view, and CountLit samples eight points across the middle row, so a result
 * of 4 means that half of the width is lit. Each test sets the keyword and the values for one
 * feature on the square's material and then counts.
 */
using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using KX.Game;

namespace Client.Tests.Render;

/// <summary>Renders the shader "Glow" for combat effects.</summary>
public sealed class EffectShaderTests : DrawingTest
{
    private readonly MeshRenderer light;

    public EffectShaderTests()
    {
        camera.Transform.Position = default;
        camera.Background = Color.Black;
        light = AddSquare(new Vector3(0, 0, 5), 5.8f, "Engine/Lit", Color.White);
        light.SharedMaterial = new Material(ReadShader("SRP/Effect/Glow"));
    }

    /// <param name="gone">The progress of the dissolve effect, 0 to 1.</param>
    /// <param name="left">What is left of the effect, in eighths of the image's width.</param>
    [Theory]
    [InlineData(0, 8)]
    [InlineData(0.5f, 4)]
    [InlineData(1, 0)]
    public void An_effect_dissolves_along_its_noise_texture(float gone, int left)
    {
        var noise = new Texture2D(256, 1, isData: true) { Wrap = TextureWrap.Clamp };
        // Red rises from 0 at the left to 255 at the right, so the dissolve moves evenly across
        // the image and a progress of 0.5 leaves half of it.
        noise.SetPixels([.. Enumerable.Range(0, 256).Select(static share => new Color32((byte)share, 0, 0, 255))]);
        light.SharedMaterial!.EnableKeyword("NOISE");
        light.SharedMaterial.SetTexture("_NoiseTex", noise);
        light.SharedMaterial.SetFloat("_DissolveInt", gone);
        Assert.Equal(left, CountLit());
    }

    [Fact]
    public void An_effect_is_clipped_at_the_edges_of_its_panel()
    {
        light.SharedMaterial!.EnableKeyword("CLIPPED");
        var panel = new GameObject("panel").AddComponent<RectTransform>();
        panel.SizeDelta = new Vector2(40, 40);
        // The panel is 40 wide and centred at 20, so its left edge is at x = 0, the middle of the
        // image. At -40 it ends at -20, far outside the view.
        panel.Position = new Vector3(20, 0, 5);
        panel.GameObject.AddComponent<MaskParticle>().materialList = [light.SharedMaterial];
        // This frame lets MaskParticle update the material before CountLit draws the one that is
        // counted.
        DrawFrame();
        Assert.Equal(4, CountLit());
        panel.Position = new Vector3(-40, 0, 5);
        DrawFrame();
        Assert.Equal(0, CountLit());
    }

    private int CountLit()
    {
        var picture = DrawFrame();
        Assert.Empty(errors);
        // The samples are in the middle of each eighth, for example at columns 4, 12 and so on up
        // to 60 for a width of 64, and so keep clear of edges at whole eighths.
        return Enumerable.Range(0, 8).Count(i => ((Color)picture.GetPixel((i * Size / 8) + (Size / 16), Size / 2)).G > 0.8f);
    }
}

/*
 * Adds a glow to the camera's image through a chain of ever smaller render targets. Draw only
 * records commands, which the base class runs afterwards: it filters the image into the first
 * level, shrinks it step by step, combines the levels on the way back up and merges the result
 * with the source. While the second panel is shown, the finished image is also kept in a texture
 * that SecondPanel shares.
 */
using Engine.Graphics;

namespace KX.Game;

/// <summary>Bloom and temporal anti-aliasing for a camera that shows a character up close, as in the character editor.</summary>
public class UIBloom : PictureEffect
{
    private const int Levels = 5;
    private const int FirstPass = 0;
    private const int DownPass = 1;
    private const int UpPass = 2;
    private const int LastPass = 3;

    private static readonly PropertyId intensityId = "_BloomIntensity";
    private static readonly PropertyId thresholdId = "_BloomThreshold";
    private static readonly PropertyId curveId = "_Curve";
    private static readonly PropertyId previousId = "_PrevBloomTex";
    private static readonly PropertyId bloomId = "_BloomTexture";
    private static readonly PropertyId[] down = Number("UI glow down "), up = Number("UI glow up ");

    /// <summary>A factor on the size of the bloom's render targets. At 1, the largest has half the width and height of the image.</summary>
    public float sizeScale = 1;
    public float intensity = 2;
    public float threshold = 1.5f;

    private RenderTexture? background;

    protected override void OnFirstFrame()
    {
        // Checked once, so showing the second panel later doesn't remove the TAA component.
        if (!SecondPanel.IsShown) GameObject.GetOrAddComponent<TAA>();
    }

    protected override void Release()
    {
        base.Release();
        // Clears the shared reference only if it still holds this texture, so another component's
        // background survives.
        if (SecondPanel.Background == background) SecondPanel.Background = null;
        DestroyNow(background);
    }

    protected override Shader? FindShader() => Shader.Find("Hidden/UIBloom");

    protected override void Draw(CommandBuffer commands, RenderTexture source, RenderTexture target, Material own)
    {
        own.SetFloat(intensityId, intensity);
        own.SetFloat(thresholdId, threshold);
        own.SetVector(curveId, new Vector4(threshold - 0.5f, 1, 0.5f, 0));
        for (int i = 0; i < Levels; i++) AllocateLevel(commands, source, i);

        commands.Blit(source, down[0], own, FirstPass);
        for (int i = 1; i < Levels; i++) commands.Blit(down[i - 1], down[i], own, DownPass);
        for (int i = Levels - 2; i >= 0; i--)
        {
            // The smallest level has nothing below it, so the first step (i = 3) reads down[4];
            // later ones read the up level just drawn. The texture is set through the command
            // buffer because it changes between passes, while a material property would keep only
            // its last value.
            commands.SetGlobalTexture(previousId, i == Levels - 2 ? down[i + 1] : up[i + 1]);
            commands.Blit(down[i], up[i], own, UpPass);
        }

        commands.SetGlobalTexture(bloomId, up[0]);
        commands.Blit(source, target, own, LastPass);
        // Unbinds the globals before their temporary textures are released.
        commands.SetGlobalTexture(previousId, RenderTarget.None);
        commands.SetGlobalTexture(bloomId, RenderTarget.None);
        for (int i = 0; i < Levels; i++)
        {
            commands.ReleaseTemporary(down[i]);
            commands.ReleaseTemporary(up[i]);
        }

        if (SecondPanel.IsShown) KeepBackground(commands, target);
    }

    private void AllocateLevel(CommandBuffer commands, RenderTexture source, int level)
    {
        var size = source.Description with
        {
            Width = Math.Max(1, (int)(source.Width * sizeScale) >> (level + 1)),
            Height = Math.Max(1, (int)(source.Height * sizeScale) >> (level + 1)),
            Format = TextureFormat.R11G11B10F,
        };
        commands.GetTemporary(down[level], size);
        commands.GetTemporary(up[level], size);
    }

    /// <summary>Copies the finished image as the background of the <see cref="SecondPanel"/>.</summary>
    private void KeepBackground(CommandBuffer commands, RenderTexture picture)
    {
        if (!background) background = new RenderTexture(picture.Description) { Name = "UI Sec Texture", Filter = TextureFilter.Bilinear };
        else if (background!.Description != picture.Description) background.Description = picture.Description;
        commands.Show(picture, background, new Rect(0, 0, picture.Width, picture.Height));
        SecondPanel.Background = background;
    }

    private static PropertyId[] Number(string name) => [.. Enumerable.Range(0, Levels).Select(level => (PropertyId)(name + level))];
}

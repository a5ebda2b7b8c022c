using Engine.Graphics;
using KX.Game;

namespace KX.Utility;

/// <summary>Colour correction of the camera's image, by a curve for each channel, and its saturation.</summary>
public sealed class FColorCorrection : PictureEffect
{
    private const int Columns = 256;

    /// <summary>The rows of the curve texture: one for each channel, and an unused one.</summary>
    private const int Rows = 4;

    private static readonly PropertyId lookup = "_RgbTex";
    private static readonly PropertyId strength = "_Saturation";

    /// <summary>0 for grey, 1 for unchanged colours, more for stronger ones.</summary>
    public float saturation = 1;

    public AnimationCurve redChannel = AnimationCurve.Linear(0, 0, 1, 1);
    public AnimationCurve greenChannel = AnimationCurve.Linear(0, 0, 1, 1);
    public AnimationCurve blueChannel = AnimationCurve.Linear(0, 0, 1, 1);

    public Shader? simpleColorCorrectionCurvesShader;

    /// <summary>Set to true after a change of the curves, to update their texture in the next frame.</summary>
    [Runtime] public bool updateTexturesOnStartup = true;

    private Texture2D? rgbChannelTex;

    /// <summary>Creates the texture for the curves. Without a shader, logs an error, disables the effect and returns false.</summary>
    public bool CheckResources()
    {
        if (!simpleColorCorrectionCurvesShader)
        {
            Log.Error($"{this} is disabled, because it has no shader.");
            Enabled = false;
            return false;
        }

        if (!rgbChannelTex) rgbChannelTex = new Texture2D(Columns, Rows, isData: true) { Wrap = TextureWrap.Clamp };
        return true;
    }

    /// <summary>Writes the curves to a texture: a column for each level of a channel, a row for each channel.</summary>
    public void UpdateParameters()
    {
        if (!CheckResources()) return;
        Span<Color32> pixels = stackalloc Color32[Columns * Rows];
        for (int row = 0; row < 3; row++)
        {
            var curve = row == 0 ? redChannel : row == 1 ? greenChannel : blueChannel;
            for (int x = 0; x < Columns; x++)
            {
                float level = curve.Evaluate(x / (Columns - 1f));
                pixels[(row * Columns) + x] = (Color32)new Color(level, level, level);
            }
        }

        rgbChannelTex!.SetPixels(pixels);
    }

    protected override Shader? FindShader() => simpleColorCorrectionCurvesShader.OrNull();

    protected override void Draw(CommandBuffer commands, RenderTexture source, RenderTexture target, Material own)
    {
        if (updateTexturesOnStartup) UpdateParameters();
        updateTexturesOnStartup = false;
        own.SetTexture(lookup, rgbChannelTex);
        own.SetFloat(strength, saturation);
        commands.Blit(source, target, own);
    }

    protected override void OnEnable() => updateTexturesOnStartup = true;

    protected override void OnFirstFrame() => CheckResources();

    protected override void Release()
    {
        base.Release();
        DestroyNow(rgbChannelTex);
    }
}

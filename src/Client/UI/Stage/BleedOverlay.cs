using Engine.Graphics;
using Engine.UI;
using KX.Core;
using KX.Manager;

namespace KX.Game;

/// <summary>A red vignette that is shown while the hero bleeds.</summary>
[Exposed]
public class BleedOverlay : Behaviour
{
    private const int TextureSize = 64;
    private const float FadeTime = 1;

    private static readonly Color blood = new(0.5f, 0.02f, 0.02f);

    private RawImage? vignette;
    private double startTime;

    /// <summary>
    /// Whether the hero bleeds. The red vignette then intensifies for <see cref="Duration"/> seconds; otherwise, it fades out.
    /// </summary>
    [Exposed] public bool IsTimed { get; private set; }

    /// <summary>How long the vignette takes to reach its maximum intensity, in seconds.</summary>
    [Exposed] public float Duration { get; private set; }

    /// <summary>The current intensity of the vignette, from 0 to 1.</summary>
    [Exposed] public float Amount { get; private set; }

    public void Begin(float duration)
    {
        (IsTimed, Duration, startTime) = (true, MathF.Max(duration, 0.01f), Time.GameTime);
        if (!vignette) vignette = CreateVignette();
        Enabled = true;
    }

    public void End() => IsTimed = false;

    protected override void OnFrame()
    {
        Amount = IsTimed ? Math.Min(1, (float)(Time.GameTime - startTime) / Duration) : MathF.Max(0, Amount - (Time.DeltaTime / FadeTime));
        if (vignette) vignette.Color = blood.WithAlpha(Amount);
        if (Amount == 0 && !IsTimed) Enabled = false;
    }

    private static RawImage CreateVignette()
    {
        var imageObject = new GameObject("Bleeding");
        var rect = imageObject.AddComponent<RectTransform>();
        rect.SetParent(Facade.GetManager<UIManager>().uiRootCanvas.Transform, keepWorldPlacement: false);
        rect.SiblingIndex = 0;
        rect.Stretch();
        var image = imageObject.AddComponent<RawImage>();
        image.Texture = CreateTexture();
        image.RaycastTarget = false;
        return image;
    }

    /// <summary>Creates the vignette texture: transparent in the middle, opaque in the corners.</summary>
    private static Texture2D CreateTexture()
    {
        var pixels = new Color32[TextureSize * TextureSize];
        for (int i = 0; i < pixels.Length; i++)
        {
            var position = (new Vector2((i % TextureSize) + 0.5f, (i / TextureSize) + 0.5f) / TextureSize * 2) - Vector2.One;
            float edge = Math.Clamp((position.Length() - 0.5f) / 0.9f, 0, 1);
            pixels[i] = new Color32(255, 255, 255, (byte)(edge * edge * 255));
        }

        var texture = new Texture2D(TextureSize, TextureSize) { Wrap = TextureWrap.Clamp };
        texture.SetPixels(pixels);
        return texture;
    }
}

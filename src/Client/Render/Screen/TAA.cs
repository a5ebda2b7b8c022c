using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Temporal anti-aliasing: shifts each frame by less than a pixel, and blends it with the previous ones.</summary>
/// <remarks>For portraits. In the world, moving characters would be smeared.</remarks>
public class TAA : PictureEffect, ICameraHooks
{
    private const int Steps = 8;

    private static readonly PropertyId combinedId = "_CombinedVP";
    private static readonly PropertyId previousId = "_PrevTexture";

    public static TAA? Instance { get; private set; }

    /// <summary>Whether the camera belongs to the interface, where no depth is available to follow the motion of the camera.</summary>
    public bool isInUI = true;

    private Camera? eye;
    private RenderTexture? previous;
    private Matrix4x4 previousView;
    private int step;
    private bool isFirst = true;

    /// <summary>Returns an element of the Halton sequence of a base, such as 2 or 3: evenly distributed numbers between 0 and 1.</summary>
    internal static float Halton(int index, int numberBase)
    {
        float part = 1f / numberBase, sum = 0;
        for (float share = part; index > 0; index /= numberBase, share *= part) sum += share * (index % numberBase);
        return sum;
    }

    protected override void OnAdded()
    {
        Instance = this;
        eye = GetComponent<Camera>();
    }

    protected override void OnEnable()
    {
        isFirst = true;
        if (!isInUI) GlobalImageEffectFrameWork.Instance.OrNull()?.RequestCopy(this, isWanted: true);
    }

    protected override void OnDisable()
    {
        if (eye) eye!.Jitter = default;
        GlobalImageEffectFrameWork.Instance.OrNull()?.RequestCopy(this, isWanted: false);
    }

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null;
    }

    protected override void Release()
    {
        base.Release();
        DestroyNow(previous);
    }

    void ICameraHooks.OnBeforeDraw()
    {
        step = (step + 1) % Steps;
        if (eye && eye!.PixelRect is { Width: > 0, Height: > 0 } pixels)
            eye.Jitter = new Vector2((Halton(step + 1, 2) - 0.5f) / pixels.Width, (Halton(step + 1, 3) - 0.5f) / pixels.Height);
    }

    protected override Shader? FindShader() => Shader.Find("Hidden/TAA");

    protected override void Draw(CommandBuffer commands, RenderTexture source, RenderTexture target, Material own)
    {
        if (previous && previous!.Description != source.Description)
        {
            previous.Description = source.Description;
            isFirst = true;
        }

        if (!previous) previous = new RenderTexture(source.Description) { Name = "TAA prevRT", Filter = TextureFilter.Bilinear };
        var view = eye!.ViewMatrix * eye.ProjectionMatrix;
        Matrix4x4.Invert(view, out var back);
        own.SetMatrix(combinedId, back * (isFirst ? view : previousView));
        own.SetTexture(previousId, isFirst ? source : previous);
        own.SetKeyword("USE_DEPTH", !isInUI);
        (previousView, isFirst) = (view, false);
        commands.Blit(source, target, own);
        commands.Show(target, previous, new Rect(0, 0, source.Width, source.Height));
    }
}

using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Copies the main camera's image while an effect requests it. The client's own effects don't read the copy.</summary>
public class CustomRenderTarget : Behaviour
{
    /// <summary>Whether the copy of the camera's image can hold colours brighter than white (HDR).</summary>
    public static bool UseHDR { get; set; } = true;

    public static CustomRenderTarget? Instance { get; private set; }

    private RenderTexture? copy;

    public Camera? camera { get; private set; }

    /// <summary>
    /// A copy of the main camera's image before the image effects. Null until <see cref="GlobalImageEffectFrameWork.renderToTexute"/> first requests
    /// it.
    /// </summary>
    public RenderTexture? SecColorBuffer => copy.OrNull();

    protected override void OnAdded()
    {
        Instance = this;
        camera = GetComponent<Camera>();
    }

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null;
    }

    protected override void Release()
    {
        base.Release();
        DestroyNow(copy);
    }

    internal void CopyImage(CommandBuffer commands, RenderTexture picture)
    {
        if (GlobalImageEffectFrameWork.Instance.OrNull() is not { renderToTexute: true }) return;
        var wanted = picture.Description with { Format = UseHDR ? picture.Format : TextureFormat.Rgb565 };
        if (!copy) copy = new RenderTexture(wanted) { Name = "Second Color Buffer", Filter = TextureFilter.Bilinear };
        else if (copy!.Description != wanted) copy.Description = wanted;
        commands.Show(picture, copy, new Rect(0, 0, wanted.Width, wanted.Height));
    }
}

using Addons.Ocean;
using Engine.Graphics;
using Engine.Rendering;

namespace KX.Utility;

/// <summary>Lets the main camera draw the world in fewer pixels, and shows that picture in the full size of the window.</summary>
/// <remarks>It sits beside a camera of its own, which draws nothing itself. The interface keeps all its pixels.</remarks>
public sealed class FScaleScreen : Behaviour, IPictureHook
{
    /// <summary>How often width and height are halved; 0 draws the world as it is.</summary>
    public int scale = 1;

    private readonly CommandBuffer commands = new("Enlarge the world");
    private RenderTexture? rt;
    private Camera? own;

    /// <summary>Whether the world is drawn in fewer pixels now.</summary>
    public bool CheckResources() => rt;

    void IPictureHook.OnPicture(RenderTexture source, RenderTexture target)
    {
        commands.Clear();
        commands.Blit(rt ? rt : source, target);
        GraphicsDevice.Run(commands);
    }

    protected override void OnEnable()
    {
        own = GetComponent<Camera>();
        if (own)
        {
            own.CullingMask = LayerMask.None;
            own.Clear = CameraClear.SolidColor;
            own.DepthPictures = DepthPictures.None;
        }

        Apply(scale);
    }

    protected override void OnFrame() => Apply(scale);

    protected override void OnDisable() => Apply(0);

    private void Apply(int halvings)
    {
        if (halvings > 0) Fit(GraphicsDevice.ScreenWidth >> halvings, GraphicsDevice.ScreenHeight >> halvings);
        else Drop();

        if (own) own.Enabled = rt;
        if (Camera.Main.OrNull() is { } main) main.TargetTexture = rt;
        if (OceanRenderer.Instance is not { } ocean) return;
        ocean.SharedTarget = rt;
        ocean.TargetResolution = rt ? new Point2(rt.Width, rt.Height) : null;
    }

    private void Fit(int width, int height)
    {
        if (rt && rt.Width == Math.Max(1, width) && rt.Height == Math.Max(1, height)) return;
        Drop();
        rt = new RenderTexture(width, height, TextureFormat.R11G11B10F, depthBits: 24) { Name = "Small world" };
    }

    private void Drop()
    {
        DestroyNow(rt);
        rt = null;
    }
}

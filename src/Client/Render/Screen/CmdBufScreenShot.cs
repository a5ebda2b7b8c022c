using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>
/// Copies the camera's image to the shader global "_OpaqueScreenShotTex" before transparent objects are drawn. Can also redraw the image
/// through a material.
/// </summary>
public sealed class CmdBufScreenShot : Behaviour
{
    private static readonly PropertyId copyName = "_OpaqueScreenShotTex";

    private readonly CommandBuffer cmdBuffer = new("Screen Shot");
    [BareReference] private Camera? camera;
    private Vector2 size;
    private bool isRecorded;

    /// <summary>The material through which the image is redrawn; null to leave it unchanged.</summary>
    [Stored]
    public Material? Mat
    {
        get;
        set
        {
            field = value;
            isRecorded = false;
        }
    }

    protected override void OnAdded() => camera = GetComponentInParent<Camera>();

    protected override void OnEnable()
    {
        if (camera) CameraCommandBufferEvent.SetBeforeTransparentCMD(camera, cmdBuffer);
    }

    protected override void OnDisable()
    {
        if (camera is not null) CameraCommandBufferEvent.SetBeforeTransparentCMD(camera, null);
        isRecorded = false;
        cmdBuffer.Clear();
        cmdBuffer.SetGlobalTexture(copyName, RenderTarget.None);
        cmdBuffer.ReleaseTemporary(copyName);
        if (GraphicsDevice.IsReady) GraphicsDevice.Run(cmdBuffer);
        cmdBuffer.Clear();
    }

    /// <summary>Records the commands again when the material or the size of the camera's viewport has changed.</summary>
    protected override void OnLateFrame()
    {
        if (!camera || (isRecorded && camera.PixelRect.Size == size)) return;
        (size, isRecorded) = (camera.PixelRect.Size, true);
        cmdBuffer.Clear();
        cmdBuffer.GetTemporary(copyName, new RenderTextureDescription((int)size.X, (int)size.Y) { Format = TextureFormat.Rgba16F }, TextureFilter.Point);
        cmdBuffer.Blit(CameraCommandBufferEvent.PictureSoFar, copyName);
        cmdBuffer.SetGlobalTexture(copyName, copyName);
        if (Mat) cmdBuffer.Blit(copyName, CameraCommandBufferEvent.PictureSoFar, Mat);
    }
}

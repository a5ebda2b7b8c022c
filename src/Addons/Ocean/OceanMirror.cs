using Engine.Graphics;
using Engine.Rendering;

namespace Addons.Ocean;

/// <summary>Renders the planar reflection of the water: the scene from a camera mirrored at the surface, on a transparent background.</summary>
internal sealed class OceanMirror : IDisposable
{
    /// <summary>Divisor of the reflection's width and height: waves blur it anyway.</summary>
    private const int Coarseness = 2;

    /// <summary>The layer of water surfaces, which are not rendered in reflections.</summary>
    public const int WaterLayer = 4;

    private readonly Camera camera;
    private RenderTexture? picture;

    public OceanMirror()
    {
        camera = new GameObject("Ocean mirror").AddComponent<Camera>();
        camera.Enabled = false;
        camera.Clear = CameraClear.SolidColor;
        camera.Background = Color.Clear;
    }

    public RenderTexture Draw(Camera eye, float height, Point2? resolution)
    {
        var size = resolution ?? new Point2(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight);
        Fit(size.X / Coarseness, size.Y / Coarseness);
        camera.CullingMask = eye.CullingMask & ~(1 << WaterLayer);
        camera.Far = eye.Far;
        new Mirror(new Vector3(0, height, 0), Vector3.UnitY).Show(eye, camera);
        camera.Render();
        return picture!;
    }

    public void Dispose()
    {
        if (camera) EngineObject.Destroy(camera.GameObject);
        EngineObject.DestroyNow(picture);
    }

    private void Fit(int width, int height)
    {
        width = Math.Max(1, width);
        height = Math.Max(1, height);
        if (picture && picture.Width == width && picture.Height == height) return;
        EngineObject.DestroyNow(picture);
        picture = new RenderTexture(width, height, TextureFormat.Rgba16F, depthBits: 24) { Name = "Ocean mirror" };
        camera.TargetTexture = picture;
    }
}

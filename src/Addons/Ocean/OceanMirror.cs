using Engine.Graphics;
using Engine.Rendering;

namespace Addons.Ocean;

/// <summary>Draws what the water reflects: the things of the scene, as an eye below the surface would see them, before nothing.</summary>
internal sealed class OceanMirror : IDisposable
{
    /// <summary>Waves blur the picture anyway.</summary>
    private const int Coarseness = 2;

    /// <summary>The layer of water: it does not reflect itself.</summary>
    private const int WaterLayer = 4;

    private readonly Camera camera;
    private RenderTexture? picture;

    public OceanMirror()
    {
        camera = new GameObject("Ocean mirror").AddComponent<Camera>();
        camera.Enabled = false;
        camera.InvertsCulling = true;
        camera.Clear = CameraClear.SolidColor;
        camera.Background = Color.Clear;
    }

    public RenderTexture Draw(Camera eye, float height, Point2? resolution)
    {
        var size = resolution ?? new Point2(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight);
        Fit(size.X / Coarseness, size.Y / Coarseness);
        camera.CullingMask = eye.CullingMask & ~(1 << WaterLayer);
        camera.Far = eye.Far;
        camera.ViewMatrix = Matrix4x4.CreateReflection(new Plane(Vector3.UnitY, -height)) * eye.ViewMatrix;
        camera.ProjectionMatrix = CutBelow(eye.ProjectionMatrix, height);
        camera.Render();
        return picture!;
    }

    public void Dispose()
    {
        if (camera) EngineObject.Destroy(camera.GameObject);
        EngineObject.DestroyNow(picture);
    }

    /// <summary>Turns the near plane into the surface, so that nothing below it is drawn.</summary>
    private Matrix4x4 CutBelow(Matrix4x4 projection, float height)
    {
        Matrix4x4.Invert(camera.ViewMatrix, out var toWorld);
        var plane = Vector4.Transform(new Vector4(0, 1, 0, -height), Matrix4x4.Transpose(toWorld));
        Matrix4x4.Invert(projection, out var fromClip);
        var corner = Vector4.Transform(new Vector4(MathF.Sign(plane.X), MathF.Sign(plane.Y), 1, 1), fromClip);
        var scaled = plane * (2 / Vector4.Dot(plane, corner));
        projection.M13 = scaled.X - projection.M14;
        projection.M23 = scaled.Y - projection.M24;
        projection.M33 = scaled.Z - projection.M34;
        projection.M43 = scaled.W - projection.M44;
        return projection;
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

/*
 * Checks the sun's shadows in two ways: by computing cascade matrices and by reading rendered
 * pixels back. The constructor prepares a camera, a sun with soft shadows and fresh settings, and
 * each test then turns or moves them as it needs. The rendering tests move something, advance the
 * time, render, copy the screen into a texture and compare the green channel, which is low in
 * shadow and high in sunlight.
 */
using Engine.Graphics;
using Engine.Rendering;
using Engine.Tests.Graphics;

namespace Engine.Tests.Rendering;

public sealed class ShadowTests : GraphicsTest
{
    private readonly Camera camera = new GameObject("Camera").AddComponent<Camera>();
    private readonly Light sun = new GameObject("Sun").AddComponent<Light>();

    public ShadowTests()
    {
        // The current settings are static, so they are replaced to keep changes by other tests
        // out.
        RenderSettings.Current = new RenderSettings();
        sun.Transform.EulerAngles = new Vector3(50, 40, 0);
        sun.Shadows = LightShadows.Soft;
    }

    /// <summary>An object must cover the same parts of the map's pixels wherever the camera is, or the edge of its shadow shimmers.</summary>
    [Fact]
    public void A_shadow_cascade_moves_by_whole_pixels()
    {
        const int resolution = 512;
        Vector2? first = null;
        for (int step = 0; step < 20; step++)
        {
            // The odd step sizes move and turn the camera by amounts that don't happen to match
            // whole shadow map pixels.
            camera.Transform.Position = new Vector3(step * 0.37f, 2 + (step * 0.11f), step * -0.23f);
            camera.Transform.EulerAngles = new Vector3(step * 3, step * 17, 0);
            var seen = new CullingParameters(camera);
            CascadeFitting.Fit(CascadeFitting.Enclose(seen, 1, 3, new Vector3(0.2f, 0.5f, 1)), sun.Transform.WorldMatrix, resolution, 1, 0, out var view, out var projection);
            var place = Vector3.Transform(new Vector3(1, 2, 3), view * projection);
            // The projected range from -1 to 1 is 512 pixels wide, so 0.5 becomes 128 pixels from
            // the center.
            var pixel = new Vector2(place.X, place.Y) * (resolution / 2);
            var part = pixel - new Vector2(MathF.Floor(pixel.X), MathF.Floor(pixel.Y));
            first ??= part;
            var off = Vector2.Abs(part - first.Value);
            // Parts wrap around at 1: 0.995 and 0.005 differ by 0.99, but the pixels are only 0.01
            // apart, so the shorter way counts.
            Assert.True(MathF.Min(off.X, 1 - off.X) < 0.02f && MathF.Min(off.Y, 1 - off.Y) < 0.02f, $"Step {step}: {part} instead of {first}.");
        }
    }

    [Fact]
    public void A_roof_casts_its_shadow_in_every_frame_while_the_camera_moves()
    {
        sun.Transform.EulerAngles = new Vector3(90, 0, 0);
        var floor = new GameObject("Floor").AddComponent<MeshRenderer>();
        floor.Transform.EulerAngles = new Vector3(90, 0, 0);
        floor.Transform.LocalScale = new Vector3(400);
        var roof = new GameObject("Roof").AddComponent<MeshRenderer>();
        roof.Transform.EulerAngles = new Vector3(90, 0, 0);
        roof.Transform.Position = new Vector3(0, 30, 0);
        roof.Transform.LocalScale = new Vector3(300);
        (floor.Mesh, floor.SharedMaterial) = (BuiltInMeshes.Quad, BuiltInMaterials.Lit);
        (roof.Mesh, roof.SharedMaterial, roof.ShadowCasting) = (BuiltInMeshes.Quad, BuiltInMaterials.Lit, ShadowCasting.ShadowsOnly);
        camera.Transform.EulerAngles = new Vector3(8, 0, 0);

        var picture = new Texture2D(Size, Size);
        for (int frame = 0; frame < 12; frame++)
        {
            // Each frame moves the camera by 5 units, up to (44, 6, 33), which is still far inside
            // the roof's edges at 150.
            camera.Transform.Position = new Vector3(frame * 4, 6, frame * 3);
            Time.Advance(1 / 60.0);
            RenderLoop.Render();
            picture.ReadFromScreen();
            Drawing.EndFrame();
            for (int y = 4; y < 22; y += 3)
                Assert.True(picture.GetPixel(32, y).G < 0.75f, $"Frame {frame}: the sun shines through the roof at row {y}, {picture.GetPixel(32, y)}.");
        }

        // The counter-check: the same pixel must be bright without the roof, or the dark floor
        // above would prove nothing.
        roof.Enabled = false;
        RenderLoop.Render();
        picture.ReadFromScreen();
        Assert.True(picture.GetPixel(32, 4).G > 0.8f, $"Without the roof the floor is bright, but it is {picture.GetPixel(32, 4)}.");
        Drawing.EndFrame();
    }

    [Fact]
    public void Moving_objects_behind_the_camera_cast_shadows_into_the_view()
    {
        // With equal angles, sunlight runs along the view direction, so an object straight behind
        // the camera shades the center of the picture.
        sun.Transform.EulerAngles = camera.Transform.EulerAngles = new Vector3(50, 0, 0);
        camera.Transform.Position = new Vector3(0, 3, 0);
        var floor = new GameObject("Floor").AddComponent<MeshRenderer>();
        floor.Transform.EulerAngles = new Vector3(90, 0, 0);
        floor.Transform.LocalScale = new Vector3(40);
        (floor.Mesh, floor.SharedMaterial) = (BuiltInMeshes.Quad, BuiltInMaterials.Lit);
        var bird = new GameObject("Bird").AddComponent<MeshRenderer>();
        bird.Transform.EulerAngles = new Vector3(90, 0, 0);
        (bird.Mesh, bird.SharedMaterial, bird.ShadowCasting) = (BuiltInMeshes.Quad, BuiltInMaterials.Lit, ShadowCasting.TwoSided);

        var picture = new Texture2D(Size, Size);
        for (int frame = 0; frame < 8; frame++)
        {
            // Frames 3 and 7 put the bird 9 units aside, which must light the center at once. In
            // the others it creeps by 0.01 a frame, so it keeps moving but still shades the
            // center.
            bool isBeside = frame % 4 == 3;
            bird.Transform.Position = camera.Transform.Position - (sun.Transform.Forward * 6) + new Vector3(isBeside ? 9 : frame * 0.01f, 0, 0);
            Time.Advance(1 / 60.0);
            RenderLoop.Render();
            picture.ReadFromScreen();
            Drawing.EndFrame();
            Assert.Equal(isBeside, picture.GetPixel(32, 32).G > 0.75f);
        }
    }
}

/*
 * Checks culling, image effects, screen scaling, the ocean and lines by comparing rendered frames.
 * Most tests draw a plain frame first, switch a feature on and compare, and some switch it off
 * again to see that nothing remains. The derived class at the end inherits every test and repeats
 * it with the game's pipeline, so expectations here must hold for both pipelines. Pixel rows count
 * upwards, and the tests treat (32, 32) as the middle of the image.
 */
using Addons.Ocean;
using Client.Tests.Render;
using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;
using KX.Game;
using KX.Utility;

namespace Client.Tests.Render;

/// <summary>Tests of rendered images. They use the engine's default pipeline, unless they select the game's.</summary>
public class ImageTests : DrawingTest
{
    [Fact]
    public void Occlusion_culling_by_the_terrain_does_not_change_the_image()
    {
        UseGamePipeline();
        (camera.Clear, camera.Far, camera.CullingMask) = (CameraClear.Sky, 400, new LayerMask(1));
        // The fixed seed gives the same hills and views in each run, so that a failure can be
        // repeated.
        var dice = new Random(3);
        var land = AddLand(dice);
        var mountain = AddSquare(new Vector3(0, 20, 150), 90, "Engine/Lit", Color.Red);
        mountain.SharedMaterial!.RenderQueue = 2495;
        AddSquare(new Vector3(30, 40, 180), 60, "Engine/Sprite", Color.White).SharedMaterial!.RenderQueue = 2600;
        // The far plane is at 50 in rounds 1, 4, 7 and 10, and the camera is below the ground in
        // rounds 3, 7 and 11. Round 7 combines both.
        for (int round = 0; round < 12; round++)
        {
            // Sometimes from below the ground, or with a far plane that cuts the terrain off.
            camera.Far = round % 3 == 1 ? 50 : 400;
            camera.Transform.SetPositionAndRotation(new Vector3(dice.Next(-20, 20), round % 4 == 3 ? -4 : 12, dice.Next(-20, 20)), Mathx.Euler(dice.Next(-30, 50), dice.Next(-70, 70), 0));
            byte[] plain = Draw(hides: false);
            // Culling may only skip what can't be seen, so the images must be equal to the byte,
            // without any tolerance.
            Assert.Equal(plain, Draw(hides: true));
        }

        byte[] Draw(bool hides)
        {
            // The setting is changed while the land is inactive, so that it is in place when the
            // renderer is activated again.
            land.GameObject.SetActive(false);
            land.HidesOthers = hides;
            land.GameObject.SetActive(true);

            // Otherwise culled objects would still be visible from the last frame.
            var view = camera.Transform.Rotation;
            camera.Transform.Rotation = Mathx.Euler(80, 0, 0);
            DrawFrame();
            camera.Transform.Rotation = view;
            return DrawFrame().EncodePng();
        }
    }

    /// <summary>Adds hills without a gap, 120 metres wide.</summary>
    private static MeshRenderer AddLand(Random dice)
    {
        const int side = 31;
        var places = new Vector3[side * side];
        // The 31 points per side are 4 metres apart and reach from -60 to 60. Heights are random,
        // from 0 to just below 6.
        for (int i = 0; i < places.Length; i++) places[i] = new Vector3(((i % side) - 15) * 4, dice.NextSingle() * 6, ((i / side) - 15) * 4);
        var corners = new List<int>();
        // The last row and the last column start no cell of their own. Each other point adds two
        // triangles, for example 0, 31, 1 and 1, 31, 32 for the first.
        for (int i = 0; i < places.Length - side; i++)
            if (i % side < side - 1) corners.AddRange([i, i + side, i + 1, i + 1, i + side, i + side + 1]);
        var mesh = new Mesh { Vertices = places };
        mesh.SetTriangles([.. corners]);
        mesh.RecalculateNormals();
        var land = AddSquare(default, 1, "Engine/Lit", Color.Green);
        land.Mesh = mesh;
        return land;
    }

    [Fact]
    public void Colour_correction_applies_its_curves_and_saturation()
    {
        // Brighter than white, which straight curves leave unchanged.
        camera.Background = new Color(1.5f, 0.4f, 0.2f);
        var plain = DrawFrame().GetPixel(32, 32);
        var correction = camera.GameObject.AddComponent<FColorCorrection>();
        correction.simpleColorCorrectionCurvesShader = ReadShader("effects/ColorCorrection");
        // With its initial curves the effect must leave the image as it is.
        AssertNear(plain, DrawFrame().GetPixel(32, 32));

        correction.redChannel = AnimationCurve.Constant(0);
        // This curve falls from 1 to 0 and so inverts blue, which gives 1 - plain.B below.
        correction.blueChannel = AnimationCurve.Linear(0, 1, 1, 0);
        // The curves have changed since the last frame, and this flag makes the effect take them
        // over.
        correction.updateTexturesOnStartup = true;
        AssertNear(new Color(0, plain.G, 1 - plain.B), DrawFrame().GetPixel(32, 32));

        correction.saturation = 0;
        var grey = (Color)DrawFrame().GetPixel(32, 32);
        // Equal red and blue show that the colour is gone. The lower limit rules out a black
        // image.
        Assert.True(MathF.Abs(grey.R - grey.B) < 0.02f && grey.R > 0.1f, $"{grey}");
        Assert.Empty(errors);
    }

    [Fact]
    public void Disabling_an_image_effect_keeps_the_depth_texture_and_image_copy_that_other_effects_still_need()
    {
        var blur = camera.GameObject.AddComponent<DepthOfFieldSimple>();
        blur.Mat = new Material(Shader.Find("Engine/Sprite"));
        Assert.True(camera.NeedsDepth);
        // ToonManager needs the depth texture as well, so it must exist before the blur is
        // disabled. Otherwise nothing would keep the texture in use.
        new GameObject("plants").AddComponent<ToonManager>();
        blur.Enabled = false;
        Assert.True(camera.NeedsDepth);

        var frameWork = camera.GameObject.AddComponent<GlobalImageEffectFrameWork>();
        var wave = camera.GameObject.AddComponent<ScreenWave>();
        wave.Init(camera.GameObject.AddComponent<CustomRenderTarget>(), frameWork);
        // The component is already enabled when added. It is switched off to set isInUI and then
        // on again, so that it starts with the new value.
        var smoothing = camera.GameObject.AddComponent<TAA>();
        (smoothing.Enabled, smoothing.isInUI) = (false, false);
        (smoothing.Enabled, wave.Enabled) = (true, true);
        wave.Enabled = false;
        // Both effects asked for the image copy, so it may only end when the second one is
        // disabled too.
        Assert.True(frameWork.renderToTexute);
        smoothing.Enabled = false;
        Assert.False(frameWork.renderToTexute);
    }

    [Fact]
    public void A_screen_scale_reduces_the_resolution_of_the_world_until_it_is_disabled()
    {
        camera.CullingMask = LayerMask.Of(0);
        AddSquare(new Vector3(0, 3, 10), 2.3f, "Engine/Lit", Color.Black);
        var plain = DrawFrame();
        var screen = new GameObject("screen");
        screen.AddComponent<Camera>().Depth = 1;
        var effect = screen.AddComponent<FScaleScreen>();
        effect.scale = 2;
        // Only the edges of the black square can change at half the resolution, hence the small
        // number.
        Assert.True(CountChanged(plain, DrawFrame()) > 10);

        effect.Enabled = false;
        Assert.Equal(0, CountChanged(plain, DrawFrame()));
        Assert.Empty(errors);

        // Counts the pixels that differ, and asserts that those in the middle of the square and far from it are equal.
        int CountChanged(Texture2D before, Texture2D after)
        {
            AssertNear(before.GetPixel(32, 32), after.GetPixel(32, 32));
            AssertNear(before.GetPixel(4, 4), after.GetPixel(4, 4));
            return Enumerable.Range(0, Size * Size).Count(i => ((Vector4)(Color)before.GetPixel(i % Size, i / Size) - (Vector4)(Color)after.GetPixel(i % Size, i / Size)).Length() > 0.1f);
        }
    }

    [Theory]
    [InlineData(ReflectionQuality.Scene)]
    [InlineData(ReflectionQuality.Plain)]
    public void The_ocean_reflects_objects_only_at_reflection_quality_Scene(ReflectionQuality quality)
    {
        camera.Clear = CameraClear.Sky;
        var sea = new GameObject("sea").AddComponent<OceanRenderer>();
        // A flat sea reflects the wall straight below it, where the test looks.
        sea.WaveHeight = 0;
        var grid = new GameObject("grid").AddComponent<OceanGrid>();
        grid.Reflection = quality;
        grid.Transform.SetParent(sea.Transform);

        var wall = new GameObject("wall").AddComponent<MeshRenderer>();
        wall.Mesh = BuiltInMeshes.Quad;
        wall.SharedMaterial = new Material(Shader.Find("Engine/Lit")!);
        // The wall glows red by itself, so its colour doesn't depend on the light in the scene.
        wall.SharedMaterial.SetColor("_EmissionColor", new Color(1, 0, 0));
        // Centred at a height of 10 and 20 high, the wall stands on the water at height 0, and its
        // reflection begins right below it.
        wall.Transform.Position = new Vector3(0, 10, 30);
        wall.Transform.LocalScale = new Vector3(100, 20, 1);

        var picture = DrawFrame();
        Color above = picture.GetPixel(32, 40), below = picture.GetPixel(32, 22);
        Assert.True(above.R > 0.9f, $"above {above}");
        // Without a reflection of the wall, the water shows more blue than red.
        Assert.Equal(quality == ReflectionQuality.Scene, below.R > below.B);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_line_renderer_draws_straight_lines_and_arcs_with_a_colour_gradient()
    {
        camera.Transform.Position = new Vector3(0, 0, -10);
        var plain = DrawFrame().GetPixel(32, 32);
        var line = new GameObject("line").AddComponent<LineRenderer>();
        (line.StartWidth, line.EndWidth, line.StartColor, line.EndColor) = (1, 1, new Color(0, 0, 1), new Color(0, 1, 0));
        PUtil.DrawFanShapedLine(line, 4, 0, 0, 4, 0, 0);

        var picture = DrawFrame();
        // The three points are 21 to 22 pixels from the middle: to its right, diagonally above and
        // straight above. So the arc is a quarter circle, which starts blue, ends green and is an
        // even mix halfway.
        Color start = picture.GetPixel(54, 34), middle = picture.GetPixel(47, 47), end = picture.GetPixel(34, 54);
        Assert.True(start.B > 0.8f && end.G > 0.8f && MathF.Abs(middle.G - middle.B) < 0.1f && middle.G > 0.3f, $"{start} {middle} {end}");
        // The middle is unchanged, since only the arc is drawn and not the area inside it.
        AssertNear(plain, picture.GetPixel(32, 32));

        line.PointCount = 2;
        PUtil.DrawLine(line, -4, 0, 4, 0);
        // The straight line crosses the middle. Its gradient has no red, unlike the background.
        Assert.True(((Color)DrawFrame().GetPixel(32, 32)).R < 0.1f);
        Assert.Empty(errors);
    }
}

/// <summary>Runs the tests of the base class with the game's render pipeline.</summary>
public sealed class GamePipelineImageTests : ImageTests
{
    /// <summary>
    /// The base constructors have already created the window and the camera when this selects the
    /// pipeline, and no frame has been drawn yet.
    /// </summary>
    public GamePipelineImageTests() => UseGamePipeline();
}

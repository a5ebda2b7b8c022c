/*
 * Checks the character shaders by the colours and the number of pixels they produce. The
 * constructor builds a scene with one figure and a wall, and each test changes the figure's
 * shader, material or surroundings and draws again. Draw samples one pixel on each side of the
 * wall's edge, while CountPixels measures how much of the figure remains visible. Expected values
 * mostly come from a frame drawn earlier in the same test, so that frame must be taken before the
 * change.
 */
using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Manager;

namespace Client.Tests.Render;

/// <summary>Renders a character with each of its shaders: plain green in front of a grey background, its left half behind a wall.</summary>
public sealed class CharacterShaderTests : DrawingTest
{
    private static readonly Color backdrop = new(0.5f, 0.5f, 0.5f), wall = new(0.8f, 0.1f, 0.1f), green = new(0.1f, 0.7f, 0.1f);

    private readonly RenderManager manager = new GameObject("manager").AddComponent<RenderManager>();
    private readonly MeshRenderer figure;

    public CharacterShaderTests()
    {
        // The results aren't needed here. Parsing makes the shaders known by name, which AddSquare
        // relies on when it looks up SimplePBR below.
        foreach (string name in (ReadOnlySpan<string>)["Blit", "CopyDepth", "LutBuilder", "Uber", "Bloom", "SimplePBR", "SimplePBR_XRay", "SimplePBR_Transparent"]) ReadShader("RV/Standard/" + name);
        RenderLoop.Description = new RVRenderPipelineAsset { MainLightShadowReslution = 256, CharacterShadowReslution = 256 };
        // White ambient light from all directions and no fog keep the colours close to those of
        // the materials.
        RenderSettings.Current = new RenderSettings { Fog = false, AmbientSky = Color.White, AmbientEquator = Color.White, AmbientGround = Color.White };
        camera.Background = backdrop;
        figure = AddSquare(new Vector3(0, 3, 10), 4, "RV/Standard/SimplePBR", green);
        // The wall reaches from x = -8 to 0 and is 2 units nearer to the camera than the figure,
        // which reaches from -2 to 2. So it covers exactly the left half.
        AddSquare(new Vector3(-4, 3, 8), 8, "Engine/Lit", wall);
    }

    [Fact]
    public void A_character_with_an_xray_shader_is_visible_through_walls()
    {
        var (hidden, seen) = Draw();
        AssertNear(wall, hidden);
        Assert.True(seen.G > 0.6f && seen.R < 0.4f, $"{seen}");

        // With equipment in front of it and behind it, which is drawn first in one order, then in the other.
        Renderer[] pieces = [figure, AddSquare(new Vector3(0, 3, 9.8f), 3, "RV/Standard/SimplePBR", green), AddSquare(new Vector3(0, 3, 10.2f), 3, "RV/Standard/SimplePBR", green)];
        foreach (var piece in pieces) manager.ChangeToXRayShader(piece.SharedMaterial!, null, piece);
        for (int turn = 0; turn < 2; turn++)
        {
            // The first turn adds 0, 1 and 2 to the queues. The second subtracts 0, 2 and 4, which
            // leaves offsets of 0, -1 and -2 and so reverses the order.
            for (int i = 0; i < pieces.Length; i++) pieces[i].SharedMaterial!.RenderQueue += turn == 0 ? i : -2 * i;
            var through = Draw();
            // The wall has little blue, so more blue at its pixel means that the x-ray colour
            // still shows through.
            Assert.True(through.Hidden.B > hidden.B + 0.1f, $"{through.Hidden}");
            AssertNear(seen, through.Seen);
        }

        Assert.Empty(errors);
    }

    [Fact]
    public void A_character_with_a_transparent_shader_shows_the_background()
    {
        var whole = Draw().Seen;
        manager.ChangeToTransparentShader(figure.SharedMaterial!, null, figure, enable: true);
        var faded = Draw().Seen;
        // The backdrop has more red than the figure. Red therefore rises as it shines through,
        // while green must still dominate.
        Assert.True(faded.R > whole.R + 0.1f && faded.G > faded.R, $"{faded}");
        Assert.Empty(errors);
    }

    [Fact]
    public void The_dissolve_shader_hides_a_character_gradually()
    {
        figure.SharedMaterial = new Material(ReadShader("RV/Standard/Dissolve")) { Color = green };
        // The new material lacks the setting that AddSquare made, so both sides of the square have
        // to be made visible again.
        figure.SharedMaterial.SetFloat("_Cull", 0);
        int whole = CountSeen(0);
        // Without this check, a figure that is never drawn would pass the others, as the expected
        // range would be 0 to 0.
        Assert.NotEqual(0, whole);
        // Half dissolved, between 20 and 80 percent of the pixels must be left. The noise decides
        // the exact share.
        Assert.InRange(CountSeen(0.5f), whole / 5, whole * 4 / 5);
        Assert.Equal(0, CountSeen(1));
        Assert.Empty(errors);

        int CountSeen(float gone)
        {
            figure.SharedMaterial!.SetFloat("_DissolveCutout", gone);
            return CountPixels();
        }
    }

    [Fact]
    public void A_character_between_camera_and_hero_becomes_see_through_but_the_hero_does_not()
    {
        var hero = HeroTransforms.Agent = new GameObject("hero").Transform;
        // At z = 9 the hero stands in front of the figure at z = 10, so this count is that of the
        // solid figure. At 13 the figure is between hero and camera.
        hero.Position = new Vector3(0, 1.9f, 9);
        int whole = CountPixels();
        hero.Position = new Vector3(0, 1.9f, 13);
        // At least a twentieth of the pixels must vanish, but a third must stay, so the figure is
        // thinned out and not hidden.
        Assert.InRange(CountPixels(), whole / 3, whole * 19 / 20);

        // The hero stays visible: the hero's sword may point towards the camera.
        figure.GameObject.Layer = LayerDefine.LAYER_MAIN_PLAYER;
        Assert.Equal(whole, CountPixels());
        // The field is static and would otherwise keep referring to the hero after the scenes are
        // destroyed.
        HeroTransforms.Agent = null;
        Assert.Empty(errors);
    }

    [Fact]
    public void The_SpecialState_shader_tints_a_character_in_the_material_colour()
    {
        figure.SharedMaterial = new Material(ReadShader("RV/Standard/SpecialState")) { Color = new Color(0.2f, 0.4f, 1) };
        figure.SharedMaterial.SetFloat("_Cull", 0);
        var seen = Draw().Seen;
        Assert.True(seen.B > seen.G + 0.1f && seen.G > seen.R, $"{seen}");
        Assert.Empty(errors);
    }

    [Fact]
    public void Characters_are_lit_by_the_ambient_light_that_scripts_set()
    {
        var plain = Draw().Seen;
        var light = new GameObject("light").AddComponent<LightView>();
        // Before its first frame, it has no original colours to restore.
        light.UpdateLightView(false);
        (light.characterEquatorColor, light.fogFactor2) = (new Color(0.5f, 0.5f, 0.5f), 1);
        // The square faces sideways, neither up nor down, so it is the equator colour that darkens
        // it.
        light.UpdateLightView(true);
        var dim = Draw().Seen;
        Assert.True(dim.G < plain.G - 0.15f, $"{plain} {dim}");

        light.characterEquatorColor = Color.White;
        // Setting white again must bring back the first image, which shows that updates replace
        // the ambient light and don't build on each other.
        light.UpdateLightView(true);
        AssertNear(plain, Draw().Seen);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_model_in_a_scroll_view_is_clipped_at_the_edges_of_the_view()
    {
        // The main camera is moved away and limited to layer 0, so that the interface on layer 5
        // is drawn by the second camera only.
        camera.CullingMask = LayerMask.Of(0);
        camera.Transform.Position = new Vector3(100, 0, 0);
        var eye = AddCamera("interface");
        (eye.Depth, eye.Clear, eye.CullingMask, eye.IsOrthographic, eye.OrthographicSize) = (1, CameraClear.Depth, LayerMask.Of(5), true, 32);
        var light = new GameObject("light").AddComponent<Light>();
        (light.CullingMask, light.Color) = (LayerMask.Of(5), Color.White);

        var canvas = AddRect("canvas", null, default).GameObject.AddComponent<Canvas>();
        (canvas.Mode, canvas.Camera) = (CanvasMode.Camera, eye);
        var panel = AddRect("panel", canvas.Transform, new Vector2(60, 60)).GameObject.AddComponent<Box>();
        panel.Color = wall;
        // The view is 24 units wide in the middle of the image. At one unit per pixel, which the
        // orthographic size of 32 gives in a frame 64 pixels high, it covers pixels 20 to 44.
        AddRect("view", panel.Transform, new Vector2(24, 24)).GameObject.AddComponent<Mask>().StencilValue = 8;

        figure.GameObject.Layer = 5;
        figure.SortingOrder = 1;
        figure.Transform.SetParent(canvas.Transform, false);
        figure.Transform.LocalPosition = default;
        // At 50 units the figure is much larger than the view and would cover pixels 7 to 57 if
        // nothing clipped it.
        figure.Transform.LocalScale = new Vector3(50, 50, 1);
        RenderManager.ChangeEquipShader(figure.SharedMaterials, 1);

        var picture = DrawFrame();
        var inside = (Color)picture.GetPixel(32, 32);
        Assert.True(inside.G > 0.6f && inside.R < 0.4f, $"{inside}");
        AssertNear(inside, picture.GetPixel(22, 42));
        // These points are outside the view but within the panel and the unclipped figure, so they
        // show the panel's colour only if clipping works on all four sides.
        foreach (var (x, y) in (ReadOnlySpan<(int, int)>)[(17, 32), (46, 32), (32, 17), (32, 46)]) AssertNear(wall, picture.GetPixel(x, y));
        Assert.Empty(errors);
    }

    private static RectTransform AddRect(string name, Transform? parent, Vector2 size)
    {
        var rect = new GameObject(name) { Layer = 5 }.AddComponent<RectTransform>();
        if (parent) rect.SetParent(parent, false);
        rect.SizeDelta = size;
        return rect;
    }

    /// <summary>Counts the visible pixels of the character beside the wall.</summary>
    private static int CountPixels()
    {
        var picture = DrawFrame();
        int count = 0;
        // A pixel counts if its colour is more than 0.1 away from the backdrop. Columns up to 33
        // are left out, since the wall ends in the middle of the image.
        for (int i = 0; i < Size * Size; i++)
            if (((Vector4)(Color)picture.GetPixel(i % Size, i / Size) - (Vector4)backdrop) is var off && off.Length() > 0.1f && i % Size > 33) count++;
        return count;
    }

    /// <summary>Returns the colour of the character behind the wall, and beside it.</summary>
    private static (Color Hidden, Color Seen) Draw()
    {
        var picture = DrawFrame();
        // Both pixels are 6 columns from the middle, where the wall ends, and still within the
        // figure.
        return (picture.GetPixel(26, 32), picture.GetPixel(38, 32));
    }
}

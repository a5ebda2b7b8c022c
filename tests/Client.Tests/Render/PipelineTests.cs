/*
 * Draws frames with the game's render pipeline into a small picture and checks single pixels of
 * it. A typical test builds a scene from cameras, squares and lights, calls DrawFrame, changes the
 * pipeline asset, a component or an object, and draws again to compare. A profile in
 * asset.effectSetting applies to the scene, while a CameraPostProcess component brings one for its
 * own camera. The Depth of the cameras sets their drawing order, and so what covers what. Fixed
 * pixel positions take (32, 32) as the middle, with y growing upwards, so they depend on the size
 * of the picture.
 */
using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using KX;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Manager;

namespace Client.Tests.Render;

/// <summary>Renders whole frames with the game's pipeline, at a small size.</summary>
public sealed class PipelineTests : DrawingTest
{
    /// <summary>
    /// This initializer runs before the constructor of the base class, and xUnit creates the class
    /// anew for each test case. The pipeline is therefore chosen before a test adds anything to the
    /// scene. Tests change this asset between frames and expect the next DrawFrame to follow.
    /// </summary>
    private readonly RVRenderPipelineAsset asset = UseGamePipeline();

    [Theory]
    [InlineData("Valley/Painted")]
    [InlineData("Valley/Foliage")]
    public void Objects_between_camera_and_hero_get_a_hole_that_shows_the_hero(string shader)
    {
        // The test adds no light, so white ambient light from all directions is what makes the
        // square visible in its own colour.
        RenderSettings.Current.AmbientSky = RenderSettings.Current.AmbientEquator = RenderSettings.Current.AmbientGround = Color.White;
        AddSquare(new Vector3(0, 3, 5), 9, "Engine/Lit", Color.White).SharedMaterial = new Material(ReadShader(shader)) { Color = Color.Blue };
        // The hero is a bare transform without a renderer. Red in the middle therefore comes from
        // what lies behind the blue square, not from a picture of him.
        var hero = HeroTransforms.Agent = new GameObject("hero").Transform;
        hero.Position = new Vector3(0, 1.9f, 10);
        var picture = DrawFrame();
        Assert.True(picture.GetPixel(Size / 2, Size / 2).R > 0.6f, "He is hidden.");
        // An eighth of the way from the left edge the square has to be closed still, so a shader
        // that drops the whole square fails here.
        Assert.True(picture.GetPixel(Size / 8, Size / 2).R < 0.3f, "More than he opens.");

        // At z = 4 he stands in front of the square at z = 5, so the hole has to close.
        hero.Position = new Vector3(0, 1.9f, 4);
        Assert.True(DrawFrame().GetPixel(Size / 2, Size / 2).R < 0.3f, "What is behind him opens.");
        Assert.Empty(errors);
    }

    [Fact]
    public void Colours_are_unchanged_until_a_post_processing_profile_sets_exposure_or_colour_curves()
    {
        AssertNear(camera.Background, DrawFrame().GetPixel(32, 32));

        // A threshold of 2 keeps the background out of the bloom, so a profile with otherwise
        // default values has to leave the colour alone.
        asset.effectSetting = new RVPipelineEffectProfile { bloomThreshold = 2 };
        AssertNear(camera.Background, DrawFrame().GetPixel(32, 32));

        // One step of exposure is twice the light.
        asset.effectSetting.exposure = -1;
        // The light is halved in linear values, which is not the same as halving the encoded
        // colour. The multiplication also halves the alpha, hence the reset to 1.
        AssertNear((camera.Background.ToLinear() * 0.5f).ToEncoded() with { A = 1 }, DrawFrame().GetPixel(32, 32));

        // The exposure of -1 is still set. A curve that is 1 everywhere gives white only if it is
        // applied after the exposure; the other way round, the result would be darker.
        asset.effectSetting.colorCurves.activeFlag = 1;
        asset.effectSetting.colorCurves.master = new TextureCurve(AnimationCurve.Constant(1), 0, false);
        AssertNear(Color.White, DrawFrame().GetPixel(32, 32));
        Assert.Empty(errors);
    }

    [Fact]
    public void Cameras_can_share_the_screen_or_render_into_a_texture()
    {
        // The wall is on layer 12 and the first camera draws layer 0 only, so blue in the picture
        // can come from the second camera alone.
        var wall = AddWall(new Vector3(0, 3, 10), 100, new Color(0, 0, 1));
        wall.GameObject.Layer = 12;
        camera.CullingMask = LayerMask.Of(0);

        // The second camera continues the image of the first.
        var second = AddCamera("second");
        (second.Depth, second.Clear, second.CullingMask) = (0.5f, CameraClear.Depth, LayerMask.Of(12));
        // The wall is 100 wide around x = 0 and ends at x = 50. Seen from there, it fills the left
        // half of the picture, while the right half keeps the background of the first camera.
        second.Transform.Position = new Vector3(50, 3, 0);
        var picture = DrawFrame();
        AssertNear(camera.Background, picture.GetPixel(60, 32));
        Assert.True(((Color)picture.GetPixel(3, 32)).B > 0.9f);

        // An image of its own, in a corner.
        var green = new Color(0.1f, 0.5f, 0.2f);
        (second.Clear, second.Background, second.Viewport) = (CameraClear.SolidColor, green, new Rect(0.5f, 0.5f, 0.5f, 0.5f));
        // No object is on layer 13, so the second camera contributes just its background. Its
        // viewport is the upper right quarter: (48, 48) is inside, (20, 20) outside.
        second.CullingMask = LayerMask.Of(13);
        picture = DrawFrame();
        AssertNear(camera.Background, picture.GetPixel(20, 20));
        AssertNear(green, picture.GetPixel(48, 48));

        // An image for a texture, which holds linear light.
        second.TargetTexture = new RenderTexture(32, 32);
        // With a target texture, the second camera leaves the screen, and the corner it covered
        // shows the first camera again.
        AssertNear(camera.Background, DrawFrame().GetPixel(48, 48));
        var own = new Texture2D(32, 32);
        own.ReadFrom(second.TargetTexture);
        // The viewport still covers the upper right quarter, now of 32 by 32 pixels, so (24, 24)
        // is inside it. The comparison uses the linear colour because the texture gets no encoding
        // for the screen.
        AssertNear(green.ToLinear(), own.GetPixel(24, 24));
        Assert.Empty(errors);
    }

    [Fact]
    public void An_image_that_is_copied_for_a_file_keeps_its_colours()
    {
        var gray = new Color(0.5f, 0.3f, 0.2f);
        var texture = new Texture2D(8, 8);
        texture.SetPixels([.. Enumerable.Repeat((Color32)gray, 64)]);
        // One conversion between linear and encoded colour too many or too few would shift these
        // middle values visibly. Black or white would not reveal it.
        AssertNear(gray, PictureFiles.Copy(texture).GetPixel(4, 4));
    }

    [Fact]
    public void A_shaken_camera_leaves_no_black_edges()
    {
        // In a picture 64 pixels wide, the viewport starts about two pixels from the left and one
        // from the bottom, so (0, 0) is outside it. Such a narrow gap has to be filled, unlike the
        // wide bars of a split screen, which stay black.
        camera.Viewport = Rect.FromMinMax(new Vector2(0.03f, 0.02f), Vector2.One);
        var picture = DrawFrame();
        AssertNear(camera.Background, picture.GetPixel(0, 0));
        AssertNear(camera.Background, picture.GetPixel(32, 32));
    }

    [Fact]
    public void A_copied_shadow_projector_outlives_the_original()
    {
        var original = new GameObject("shadow");
        var eye = AddCamera("eye");
        // As a child of the original, the camera is copied along with it by Instantiate.
        eye.Transform.SetParent(original.Transform);
        (eye.Clear, eye.Background) = (CameraClear.SolidColor, Color.Black);
        var shadow = original.AddComponent<ProjectShadow>();
        (shadow.projectCamera, shadow.projector) = (eye, original.AddComponent<Projector>());
        // The frames between the steps let the components run before the copy, after it and after
        // the destruction.
        GameLoop.RunFrame(0.02);
        var copy = GameObject.Instantiate(original);
        GameLoop.RunFrame(0.02);
        EngineObject.DestroyNow(original);
        GameLoop.RunFrame(0.02);
        // If both projectors shared one texture, destroying the original could take it from the
        // copy. The search includes inactive objects, so it finds the camera even if its object is
        // switched off.
        Assert.True(copy.GetComponentInChildren<Camera>(includeInactive: true)!.TargetTexture);
        AssertNear(camera.Background, DrawFrame().GetPixel(32, 32));
    }

    [Fact]
    public void A_post_processing_profile_of_a_camera_affects_no_other_camera_and_keeps_the_alpha_of_its_image()
    {
        var second = AddCamera("second");
        (second.Depth, second.CullingMask, second.TargetTexture) = (0.5f, LayerMask.Of(13), new RenderTexture(32, 32));
        (second.Clear, second.Background) = (CameraClear.SolidColor, new Color(0.5f, 0.4f, 0.3f, 0.5f));
        // The profile is set on this camera's component and not on the asset, so the first camera,
        // checked next, has to keep its plain background.
        second.GameObject.AddComponent<CameraPostProcess>().profile = new RVPipelineEffectProfile { exposure = 1 };
        AssertNear(camera.Background, DrawFrame().GetPixel(48, 48));
        var own = new Texture2D(32, 32);
        own.ReadFrom(second.TargetTexture);
        // An exposure of 1 doubles the light. The multiplication would double the alpha as well,
        // from 0.5 to 1, so the expected value puts 0.5 back.
        AssertNear((second.Background.ToLinear() * 2) with { A = 0.5f }, own.GetPixel(24, 24));
        Assert.Empty(errors);
    }

    [Fact]
    public void A_planar_reflection_is_removed_when_it_is_disabled_or_the_quality_is_low()
    {
        PropertyId id = "_ReflectTexture";
        var mirror = new GameObject("mirror").AddComponent<PlanarReflection>();
        AssertShown(true);
        mirror.Enabled = false;
        AssertShown(false);
        mirror.Enabled = true;
        AssertShown(true);
        // The component stays enabled here, so the low quality alone has to remove the texture.
        RenderQuality.GlobalQualityLevel = RenderQuality.Low;
        AssertShown(false);

        // Draws first, because the global texture is brought up to date in the course of a frame.
        // A null texture counts as removed.
        void AssertShown(bool expected)
        {
            DrawFrame();
            Assert.Equal(expected, ShaderGlobals.GetTexture(id) is not null);
        }
    }

    [Fact]
    public void The_exposure_of_the_scene_does_not_change_interface_colours_at_any_render_scale_or_viewport()
    {
        // Three steps of exposure multiply the light by eight, so an interface that went through
        // the scene's post-processing would be far too bright.
        asset.effectSetting = new RVPipelineEffectProfile { exposure = 3 };
        // The scene camera must not draw layer 5, or the box would also appear in the image that
        // gets the exposure.
        camera.CullingMask = LayerMask.Of(0);
        var eye = AddCamera("interface");
        (eye.Depth, eye.Clear, eye.CullingMask) = (1, CameraClear.Depth, LayerMask.Of(5));
        var sheet = new GameObject("canvas") { Layer = 5 };
        sheet.AddComponent<RectTransform>();
        var canvas = sheet.AddComponent<Canvas>();
        (canvas.Mode, canvas.Camera) = (CanvasMode.Camera, eye);
        var box = new GameObject("box") { Layer = 5 };
        var place = box.AddComponent<RectTransform>();
        place.SetParent(canvas.Transform, false);
        place.SizeDelta = new Vector2(20, 20);
        box.AddComponent<Box>().Color = new Color(0.3f, 0.5f, 0.7f);

        // Also when the scene is rendered at a lower resolution.
        foreach (float scale in (ReadOnlySpan<float>)[1, 0.5f])
        {
            asset.renderSceneScale = scale;
            var picture = DrawFrame();
            AssertNear(new Color(0.3f, 0.5f, 0.7f), picture.GetPixel(32, 32));
            // The corner lies outside the box and shows the brightened background, which proves
            // that the exposure is really in effect.
            Assert.True(((Color)picture.GetPixel(2, 2)).R > 0.95f);
        }

        // Also over the smaller image of another camera, and over what is visible of the scene around that.
        var panel = AddCamera("panel");
        (panel.Depth, panel.CullingMask, panel.Clear, panel.Background) = (0.5f, LayerMask.Of(13), CameraClear.SolidColor, Color.Black);
        panel.Viewport = new Rect(0.25f, 0.25f, 0.5f, 0.5f);
        // The box now reaches from about x = 2 to 62 and y = 27 to 37, while the panel covers 16
        // to 48 both ways. So (32, 32) is the box over the panel, (5, 32) the box over the scene,
        // (20, 20) the bare panel and (2, 2) the bare scene.
        place.SizeDelta = new Vector2(60, 10);
        var both = DrawFrame();
        AssertNear(new Color(0.3f, 0.5f, 0.7f), both.GetPixel(32, 32));
        AssertNear(new Color(0.3f, 0.5f, 0.7f), both.GetPixel(5, 32));
        AssertNear(Color.Black, both.GetPixel(20, 20));
        Assert.True(((Color)both.GetPixel(2, 2)).R > 0.95f);

        // And over the black bars around a scene that fills only a part of the window, or two: a split screen.
        EngineObject.DestroyNow(panel.GameObject);
        // The box becomes an upright strip from about y = 2 to 62. The two viewports cover the
        // rows from 16 to 48, so the strip crosses the lower bar, the seam between both scenes and
        // the upper bar.
        place.SizeDelta = new Vector2(10, 60);
        camera.Viewport = new Rect(0, 0.25f, 0.5f, 0.5f);
        var second = AddCamera("second");
        (second.Depth, second.CullingMask, second.Viewport) = (0.5f, camera.CullingMask, new Rect(0.5f, 0.25f, 0.5f, 0.5f));
        (second.Clear, second.Background) = (CameraClear.SolidColor, Color.Green);
        foreach (bool hasCard in (ReadOnlySpan<bool>)[false, true])
        {
            // In the first round drawsOnScreen keeps the value the pipeline gave it, in the second
            // it is forced to false. Both ways of drawing have to give the same picture.
            RVRenderPipeline.OnCreateContexCallBack = (ref ContextStatus status, Camera _) => status.drawsOnScreen &= !hasCard;
            var split = DrawFrame();
            Assert.All([5, 32, 58], y => AssertNear(new Color(0.3f, 0.5f, 0.7f), split.GetPixel(32, y)));
            // Here place is a pair of pixel coordinates in a bar, not the transform of the box.
            Assert.All([(5, 5), (5, 58), (58, 5)], place => AssertNear(Color.Black, split.GetPixel(place.Item1, place.Item2)));
            Assert.True(((Color)split.GetPixel(5, 32)).R > 0.95f);
            // Pure green survives the eightfold exposure: its green is already at the maximum and
            // the other parts are zero.
            AssertNear(new Color(0, 1, 0), split.GetPixel(58, 32));
        }

        Assert.Empty(errors);
    }

    [Fact]
    public void Post_processing_is_applied_once_if_a_camera_draws_the_world_after_the_interface()
    {
        // The background is dark enough that a second doubling of the light would show instead of
        // being cut off at white.
        asset.effectSetting = new RVPipelineEffectProfile { exposure = 1 };
        (camera.Background, camera.CullingMask) = (new Color(0.2f, 0.2f, 0.2f), LayerMask.Of(0));
        var expected = DrawFrame().GetPixel(32, 32);
        // The layer number also serves as Depth, so the camera for layer 5 draws before the one
        // for layer 13. Neither finds an object and both clear only the depth, so the picture must
        // equal that of the first camera alone.
        foreach (int layer in (ReadOnlySpan<int>)[5, 13])
        {
            var next = AddCamera("next");
            (next.Depth, next.Clear, next.CullingMask) = (layer, CameraClear.Depth, LayerMask.Of(layer));
        }

        AssertNear(expected, DrawFrame().GetPixel(32, 32));
        Assert.Empty(errors);
    }

    [Fact]
    public void The_sprites_of_a_lens_flare_are_upright()
    {
        var sun = new GameObject("sun");
        // Turned by 180 degrees, the light shines towards the camera, so the sun is in view.
        sun.Transform.EulerAngles = new Vector3(0, 180, 0);
        // The object stays inactive until the flare has its slice count, sprites and material, so
        // the component does not start half configured.
        sun.SetActive(false);
        sun.AddComponent<Light>();
        // Point filtering keeps red and blue from mixing, which the checks for exactly zero below
        // rely on.
        var texture = new Texture2D(2, 2) { Filter = TextureFilter.Point };
        // The first two pixels are the lower row, so an upright sprite is red below and blue
        // above.
        texture.SetPixels([new Color32(255, 0, 0), new Color32(255, 0, 0), new Color32(0, 0, 255), new Color32(0, 0, 255)]);
        var flare = sun.AddComponent<LensFlare>();
        (flare.SliceCount, flare.Flares, flare.m_Mat) = (1, [new FlareSettings { Size = Vector2.One }], new Material(ReadShader("effects/LensFlare")) { MainTexture = texture });
        camera.Background = Color.Black;
        camera.DepthPictures = DepthPictures.Depth;
        sun.SetActive(true);
        // The picture of this frame is dropped and the next one is checked, so the flare may take
        // one frame to appear.
        DrawFrame();
        var picture = DrawFrame();
        var (lower, upper) = ((Color)picture.GetPixel(32, 20), (Color)picture.GetPixel(32, 44));
        Assert.True(lower is { R: > 0.5f, B: 0 } && upper is { R: 0, B: > 0.5f }, $"{lower} {upper}");
        Assert.Empty(errors);
    }

    /// <summary>
    /// At a scale of 0.25, one pixel of the scene covers 4 by 4 pixels of the screen. A plate drawn
    /// at that resolution could not be two rows high, so plates need the full resolution and yet
    /// the depth of the scene.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(0.25f)]
    public void Name_plates_are_sharp_and_hidden_by_walls_at_any_render_scale(float scale)
    {
        asset.renderSceneScale = scale;
        camera.CullingMask = new LayerMask(~LayerMask.Of(5).Bits);
        var eye = AddCamera("interface");
        (eye.Depth, eye.Clear, eye.CullingMask) = (1, CameraClear.Depth, LayerMask.Of(5));
        // The black square covers x from -10 to 0 at z = 5 and hides the left half of the plate,
        // which spans -4 to 4 at z = 10. That is why (24, 32) must not be green while (40, 32) is.
        AddSquare(new Vector3(-5, 3, 5), 10, "Engine/Lit", Color.Black);

        var plate = new GameObject("plate") { Layer = LayerDefine.LAYER_UI_TOPLOGO };
        plate.AddComponent<RectTransform>().SizeDelta = new Vector2(8, 0.35f);
        plate.AddComponent<Canvas>().Mode = CanvasMode.World;
        plate.AddComponent<Box>().Color = Color.Green;
        plate.Transform.Position = new Vector3(0, 3, 10);
        var picture = DrawFrame();
        // Two rows of pixels, and none of the next.
        Assert.Equal((true, false, false), (IsGreen(40, 32), IsGreen(40, 35), IsGreen(24, 32)));
        Assert.Empty(errors);

        // The limits are strict so that a pixel blended with its surroundings does not count as
        // green.
        bool IsGreen(int x, int y) => (Color)picture.GetPixel(x, y) is { G: > 0.9f, R: < 0.3f };
    }

    /// <summary>
    /// The fourth combination, no sun shadows and no caster, is left out because nothing would cast
    /// the shadow.
    /// </summary>
    [Theory]
    [InlineData(LightShadows.Soft, false)]
    [InlineData(LightShadows.Soft, true)]
    [InlineData(LightShadows.None, true)]
    public void An_object_casts_a_shadow_if_sun_shadows_or_a_character_shadow_caster_are_enabled(LightShadows shadows, bool hasCaster)
    {
        var sun = new GameObject("sun").AddComponent<Light>();
        sun.Transform.EulerAngles = new Vector3(90, 0, 0);
        sun.Shadows = shadows;
        var floor = AddWall(Vector3.Zero, 40, Color.White);
        floor.Transform.EulerAngles = new Vector3(90, 0, 0);
        camera.Transform.Position = new Vector3(0, 6, -6);
        camera.Transform.LookAt(Vector3.Zero);
        // This frame without the plate is the reference for both comparisons below.
        var lit = DrawFrame();

        var plate = AddWall(new Vector3(0, 2, 0), 1.5f, Color.White);
        plate.Transform.EulerAngles = new Vector3(90, 0, 0);
        // The camera is limited to layer 0, so it sees the shadow on the floor but not the plate
        // itself. Otherwise the plate could cover the pixels that are compared.
        plate.GameObject.Layer = 12;
        camera.CullingMask = LayerMask.Of(0);
        if (hasCaster)
        {
            // In the area of the character shadow map, the normal one is not used.
            var caster = new GameObject("caster").AddComponent<CharacterShadowCaster>();
            caster.Transform.Position = new Vector3(0, 5, 0);
            caster.Transform.EulerAngles = new Vector3(90, 0, 0);
        }

        var picture = DrawFrame();
        Assert.True(((Color)picture.GetPixel(32, 32)).G < ((Color)lit.GetPixel(32, 32)).G - 0.15f, $"{picture.GetPixel(32, 32)} {lit.GetPixel(32, 32)}");
        // Near the left edge the floor has to stay as bright as before, so darkening the whole
        // floor does not pass for a shadow.
        AssertNear(lit.GetPixel(4, 32), picture.GetPixel(4, 32));
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Cached_shadows_match_the_positions_of_moving_and_static_objects(bool isHeroElsewhere)
    {
        // The character shadow area is placed around z = 18, while the plates throw their shadows
        // between z = -3 and 3. The shadows of the sun have to stay right beside it.
        if (isHeroElsewhere)
        {
            var caster = new GameObject("caster").AddComponent<CharacterShadowCaster>();
            caster.Transform.Position = new Vector3(0, 5, 18);
            caster.Transform.EulerAngles = new Vector3(90, 0, 0);
        }

        var sun = new GameObject("sun").AddComponent<Light>();
        sun.Transform.EulerAngles = new Vector3(90, 0, 0);
        sun.Shadows = LightShadows.Soft;
        AddWall(Vector3.Zero, 40, Color.White).Transform.EulerAngles = new Vector3(90, 0, 0);
        // The camera looks straight down, with +x to the right and +z upwards in the picture. The
        // sun shines straight down too, so a shadow lies right below its plate.
        camera.Transform.Position = new Vector3(0, 12, 0);
        camera.Transform.EulerAngles = new Vector3(90, 0, 0);
        camera.CullingMask = LayerMask.Of(0);
        var (resting, moving) = (AddPlate(-3), AddPlate(3));
        // A spot of bare floor near the upper edge, away from both plates, gives the brightness
        // that shadows are measured against.
        Color lit = DrawFrame().GetPixel(32, 60);

        // Left and right of the middle, above and below it.
        for (int frame = 0; frame < 50; frame++)
        {
            // The plate changes sides with each frame, at z = 3 in even frames and at -3 in odd
            // ones. A shadow kept from the frame before would be found on the wrong side.
            moving.Transform.Position = new Vector3(3, 2, frame % 2 == 0 ? 3 : -3);
            AssertShadows(frame, left: true, above: frame % 2 == 0, below: frame % 2 == 1);
        }

        // After 50 frames at rest, this plate leaves the view, and its shadow has to go at once.
        // The other plate stays where frame 49 put it, at z = -3, hence the shadow below.
        resting.Transform.Position = new Vector3(-3, 2, 30);
        for (int frame = 50; frame < 80; frame++) AssertShadows(frame, left: false, above: false, below: true);
        moving.Enabled = false;
        resting.Transform.Position = new Vector3(-3, 2, 0);
        // The small step of the camera checks that shadows kept from earlier frames still fall on
        // the right place when the view shifts.
        camera.Transform.Position = new Vector3(0.3f, 12, 0);
        for (int frame = 80; frame < 110; frame++) AssertShadows(frame, left: true, above: false, below: false);
        Assert.Empty(errors);

        MeshRenderer AddPlate(float x)
        {
            var plate = AddWall(new Vector3(x, 2, 0), 2, Color.White);
            plate.Transform.EulerAngles = new Vector3(90, 0, 0);
            plate.GameObject.Layer = 12;
            return plate;
        }

        void AssertShadows(int frame, bool left, bool above, bool below)
        {
            var picture = DrawFrame();
            bool IsDark(int x, int y) => ((Color)picture.GetPixel(x, y)).G < lit.G - 0.15f;
            // The frame number is on both sides only so that a failure names the frame. The three
            // positions are left of the middle, upper right and lower right.
            Assert.Equal((frame, left, above, below), (frame, IsDark(18, 32), IsDark(46, 46), IsDark(46, 18)));
        }
    }

    [Theory]
    [InlineData(SSAOType.HBAO)]
    [InlineData(SSAOType.SampleKernel)]
    public void Ambient_occlusion_darkens_corners_but_not_an_open_floor(SSAOType type)
    {
        // The results are not used. The calls load both shaders before the first frame needs them.
        ReadShader("RV/Standard/SSAO");
        ReadShader("RV/Standard/HBAO");
        RenderSettings.Current.AmbientSky = RenderSettings.Current.AmbientEquator = RenderSettings.Current.AmbientGround = new Color(0.7f, 0.7f, 0.7f);
        // The camera and the asset share one profile object, so setting ssaoType on the asset
        // below changes it for both.
        camera.GameObject.AddComponent<CameraPostProcess>().profile = asset.effectSetting = new RVPipelineEffectProfile { ssaoSampleKernelRadius = 2, hbaoRadius = 1, hbaoBias = 0.1f, hbaoIntensity = 2 };
        AddSquare(Vector3.Zero, 40, "Engine/Lit", Color.White).Transform.EulerAngles = new Vector3(90, 0, 0);
        AddSquare(new Vector3(0, 0, 4), 40, "Engine/Lit", Color.White);
        camera.Transform.Position = new Vector3(0, 1.5f, 2);
        // Aimed at the line where floor and wall meet, the camera has the corner in the middle of
        // the picture.
        camera.Transform.LookAt(new Vector3(0, 0, 4));
        var plain = DrawFrame();
        asset.effectSetting.ssaoType = type;
        var picture = DrawFrame();
        // Row 8 shows the floor in front of the corner, where nothing is near enough to occlude
        // it.
        for (int x = 8; x < Size; x += 8) AssertNear(plain.GetPixel(x, 8), picture.GetPixel(x, 8));
        // Searches rows 24 to 39 of the middle column for the darkest spot. The upper limit, below
        // the ambient 0.7, demands visible darkening, and the lower one refuses too much of it.
        Assert.InRange(Enumerable.Range(24, 16).Min(y => ((Color)picture.GetPixel(32, y)).G), 0.4f, 0.66f);
        Assert.Empty(errors);
    }

    [Fact]
    public void Bright_objects_have_bloom()
    {
        asset.effectSetting = new RVPipelineEffectProfile { bloomIntensity = 1, bloomScale = Vector4.One };
        camera.Background = Color.Black;
        var lamp = AddWall(new Vector3(0, 3, 10), 2, Color.White);
        // AddWall gives white walls a black emission, so the glow is set here. The factor 4 lifts
        // it above the range of ordinary colours.
        lamp.SharedMaterial!.SetColor("_EmissionColor", new Color(1, 0.5f, 0.2f) * 4);
        // This pixel is beside the lamp, so light in it that goes away with the bloom is the glow.
        var glowing = (Color)DrawFrame().GetPixel(20, 32);
        asset.effectSetting.bloomEnable = false;
        Assert.True(glowing.R > ((Color)DrawFrame().GetPixel(20, 32)).R + 0.02f, $"{glowing}");
        Assert.Empty(errors);
    }

    [Fact]
    public void Bloom_quality_blend_mode_HDR_mode_and_blur_change_the_image()
    {
        asset.effectSetting = new RVPipelineEffectProfile { bloomScale = Vector4.One, bloomScatter = 0.5f };
        camera.Background = new Color(0.3f, 0.3f, 0.3f);
        AddWall(new Vector3(0, 3, 10), 2, Color.White).SharedMaterial!.SetColor("_EmissionColor", new Color(1, 0.5f, 0.2f) * 4);
        var glow = camera.GameObject.AddComponent<BloomOptimized>();
        glow.values.intensity = 2;
        var usual = DrawFrame();
        // Each entry holds a name for the failure message, a change and its reversal. The reversal
        // must restore the value that the usual picture was drawn with, or later entries would be
        // compared with more than one change.
        foreach (var (name, change, back) in ((string, Action, Action)[])
        [
            ("quality", () => glow.quality = 0, () => glow.quality = 1),
            ("blend", () => glow.screenBlendMode = 0, () => glow.screenBlendMode = 1),
            ("range", () => glow.hdrMode = BloomOptimized.HdrOff, () => glow.hdrMode = 0),
            ("size", () => glow.values.blurSize = 0.2f, () => glow.values.blurSize = 1),
            ("softness", () => glow.values.blurIterations = 1, () => glow.values.blurIterations = 2),
        ])
        {
            change();
            var changed = DrawFrame();
            // Takes the largest colour distance along the middle row, because the settings change
            // the glow at different distances from the lamp.
            float most = Enumerable.Range(0, Size).Max(x => Vector4.Distance((Color)usual.GetPixel(x, 32), (Color)changed.GetPixel(x, 32)));
            Assert.True(most > 0.02f, $"{name} {most}");
            back();
        }

        Assert.Empty(errors);
    }

    [Fact]
    public void Scene_data_controls_bloom_fog_and_the_ambient_light_of_characters()
    {
        asset.effectSetting = new RVPipelineEffectProfile { bloomScale = Vector4.One };
        camera.Background = Color.Black;
        var figure = AddWall(new Vector3(0, 3, 10), 2, Color.White);
        figure.SharedMaterial = new Material(Shader.Find("RV/Standard/SimplePBR"));
        figure.SharedMaterial.SetColor("_EmissionColor", new Color(0, 0, 4));
        var scene = new GameObject("air").AddComponent<GlobalSceneData>();
        (scene.sky, scene.middle, scene.ground) = (Color.Black, new Color(0, 0.8f, 0), Color.Black);
        var picture = DrawFrame();
        // The bright blue emission must not glow into the neighbouring pixels as long as the scene
        // data leaves bloom off, although the profile has a bloom scale.
        Assert.True(((Color)picture.GetPixel(20, 32)).B < 0.01f);
        // Just the middle one of the three ambient colours is green, and the wall stands upright
        // facing the camera, so this colour has to light it.
        Assert.True(((Color)picture.GetPixel(32, 32)).G > ((Color)picture.GetPixel(32, 32)).R + 0.3f, $"{picture.GetPixel(32, 32)}");

        scene.useBloom = true;
        Assert.True(((Color)DrawFrame().GetPixel(20, 32)).B > 0.02f);

        // Half way to the end of the fog, with an exponent of 2.
        (scene.useBloom, scene.useGlobalFog, scene.fogEnd, scene.fogPow, scene.fogColor) = (false, true, 20, 2, Color.Red);
        // Without emission and ambient light the wall is black, and the red that is left comes
        // from the fog. At 10 of 20 units, 0.5 squared is 0.25, the middle of the expected range.
        figure.SharedMaterial.SetColor("_EmissionColor", Color.Black);
        scene.middle = Color.Black;
        Assert.InRange(((Color)DrawFrame().GetPixel(32, 32)).ToLinear().R, 0.2f, 0.32f);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_copy_of_the_depth_buffer_is_available_to_shaders()
    {
        AddWall(new Vector3(0, 3, 10), 4, Color.White);
        camera.GameObject.AddComponent<CameraPostProcess>().needColorCopy = true;
        // Lies outside the expected range, so the test fails if no depth is read.
        float depth = -1;
        var seen = new CommandBuffer("look");
        var copy = new RenderTexture(Size, Size, TextureFormat.R32F);
        seen.Blit("_CameraDepthTexture", copy);
        // The list is reached through a static method and outlives this test, so the finally block
        // empties it even if drawing fails.
        CameraCommandBufferEvent.GetCommandBuffers(CommandBufferEventType.BeforeUI)!.Add(seen);
        try
        {
            DrawFrame();
            var pixels = new Texture2D(Size, Size, TextureFormat.R32F);
            pixels.ReadFrom(copy);
            // R32F takes four bytes per pixel, so this is the offset of the middle pixel. The
            // expected depth follows from (1 - 0.3 / 10) / (1 - 0.3 / 1000), which is about 0.970.
            depth = BitConverter.ToSingle(pixels.Data[(((32 * Size) + 32) * 4)..]);
        }
        finally
        {
            CameraCommandBufferEvent.GetCommandBuffers(CommandBufferEventType.BeforeUI)!.Clear();
        }

        // 10 units away, between planes at 0.3 and 1000.
        Assert.InRange(depth, 0.965f, 0.975f);
        Assert.Empty(errors);
    }

    [Fact]
    public void The_image_of_the_opaque_objects_can_be_read_by_shaders_and_redrawn_through_a_material()
    {
        AddWall(new Vector3(0, 3, 10), 100, new Color(0, 0, 0.5f));
        float plain = ((Color)DrawFrame().GetPixel(5, 32)).B;
        var glass = AddWall(new Vector3(0, 3, 5), 1, Color.Red);
        // A queue of 3000 draws the glass after the opaque objects, so it must be missing from
        // their copy.
        glass.SharedMaterial!.RenderQueue = 3000;
        var copier = camera.GameObject.AddComponent<CmdBufScreenShot>();
        // Without a material, the copier must leave the picture exactly as it was.
        Assert.Equal(plain, ((Color)DrawFrame().GetPixel(5, 32)).B);
        copier.Mat = new Material(Shader.Find("Engine/Finish"));
        var picture = DrawFrame();
        Assert.True(((Color)picture.GetPixel(5, 32)).B > plain + 0.1f);
        // The glass is drawn after the image was replaced, so it keeps its red on top.
        Assert.True(((Color)picture.GetPixel(32, 32)).R > 0.9f);
        var copy = new Texture2D(Size, Size, TextureFormat.Rgba16F);
        copy.ReadFrom((RenderTexture)ShaderGlobals.GetTexture("_OpaqueScreenShotTex")!);
        Assert.True(((Color)copy.GetPixel(32, 32)).R < 0.1f);

        copier.Enabled = false;
        Assert.Equal(plain, ((Color)DrawFrame().GetPixel(5, 32)).B);
        Assert.Null(ShaderGlobals.GetTexture("_OpaqueScreenShotTex"));
        Assert.Empty(errors);
    }

    [Fact]
    public void A_viewport_or_shadow_map_of_zero_size_causes_no_errors()
    {
        (camera.Clear, camera.Viewport) = (CameraClear.Sky, new Rect(0, 0, 0.001f, 0.001f));
        DrawFrame();
        // The full viewport is back, so the second frame tests the empty shadow map without the
        // empty image.
        camera.Viewport = new Rect(0, 0, 1, 1);
        asset.MainLightShadowReslution = 0;
        asset.msaaQuality = 0;
        DrawFrame();
        Assert.Empty(errors);
    }

    /// <summary>
    /// Adds a square that shows its colour without any light, because the emission is set to the
    /// same colour. White is the exception: it gets no emission, so that light and shadow stay
    /// visible, as the floors of the shadow tests need.
    /// </summary>
    private static MeshRenderer AddWall(Vector3 place, float size, Color color)
    {
        var wall = AddSquare(place, size, "Engine/Lit", color);
        wall.SharedMaterial!.SetColor("_EmissionColor", color == Color.White ? Color.Black : color);
        return wall;
    }
}

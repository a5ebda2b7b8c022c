/*
 * Builds small scenes and compares single pixels, culling counts or component state with values
 * worked out by hand. The constructor sets fresh render settings and an orthographic camera at z =
 * -10 that looks along z and shows two units over 64 pixels: one unit is 32 pixels, the centre is
 * (32, 32), and rows grow upwards. Tests place objects with Put or another helper, draw, change a
 * property and draw again. AssertShows renders a new frame at each call, so it also moves
 * frame-based state onwards. Where the number of objects that pass culling is enough, CountSeen
 * replaces drawing.
 */
using Engine.Graphics;
using Engine.Rendering;
using Engine.Tests.Graphics;

namespace Engine.Tests.Rendering;

/// <summary>Draws whole scenes with the basic pipeline and checks pixels of the window.</summary>
public sealed class SceneTests : GraphicsTest
{
    private readonly Camera camera;

    public SceneTests()
    {
        RenderSettings.Current = new RenderSettings();
        camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 0, -10);
        camera.IsOrthographic = true;
        camera.OrthographicSize = 1;
        camera.Clear = CameraClear.SolidColor;
        camera.Background = Color.Black;
    }

    [Fact]
    public void The_sun_lights_surfaces_and_casts_shadows()
    {
        var sun = new GameObject("Sun").AddComponent<Light>();
        // Pitched 45 degrees down and turned 90 degrees about y, the light moves one unit along +x
        // for each unit it falls. The roof at x = -1, 2 units above the floor, thus casts its
        // shadow around x = 1.
        sun.Transform.EulerAngles = new Vector3(45, 90, 0);
        sun.Shadows = LightShadows.Soft;
        camera.Transform.Position = new Vector3(0, 10, 0);
        camera.Transform.EulerAngles = new Vector3(90, 0, 0);
        camera.OrthographicSize = 4;
        Put(CreateFloor(), BuiltInMaterials.Lit, Vector3.Zero, new Vector3(8, 1, 8));
        var roof = Put(CreateFloor(), BuiltInMaterials.Lit, new Vector3(-1, 2, 0), new Vector3(1.5f, 1, 1.5f));
        roof.ShadowCasting = ShadowCasting.TwoSided;

        var picture = DrawFrame();
        // At size 4 a unit is 8 pixels. Column 40 is x = 1, inside the shadow; row 56 is z = 3, on
        // open floor.
        float lit = picture.GetPixel(32, 56).G, shaded = picture.GetPixel(40, 32).G;
        // The lower limit of 0.2 demands that some light remains in the shadow.
        Assert.True(lit > 0.6f && shaded < lit * 0.8f && shaded > 0.2f, $"lit {lit}, shaded {shaded}");

        roof.ShadowCasting = ShadowCasting.ShadowsOnly;
        AssertColor(picture.GetPixel(32, 56), DrawFrame(), 16, 40);
        roof.ShadowCasting = ShadowCasting.Off;
        // Without a caster, the place of the shadow must have the colour of the open floor.
        AssertColor(picture.GetPixel(32, 56), DrawFrame(), 40, 32);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Objects_beyond_the_cull_distance_of_their_layer_cast_no_shadows_whether_inside_the_frustum_or_not()
    {
        var sun = new GameObject("Sun").AddComponent<Light>();
        sun.Transform.EulerAngles = new Vector3(45, 90, 0);
        sun.Shadows = LightShadows.Soft;
        camera.Transform.EulerAngles = new Vector3(90, 0, 0);
        Put(CreateFloor(), BuiltInMaterials.Lit, Vector3.Zero, new Vector3(8, 1, 8));
        // The roof alone is on layer 7, so the cull distance set below leaves the floor and the
        // camera's view of it unchanged.
        var roof = Put(CreateFloor(), BuiltInMaterials.Lit, new Vector3(-1, 2, 0), new Vector3(1.5f, 1, 1.5f));
        (roof.ShadowCasting, roof.GameObject.Layer) = (ShadowCasting.TwoSided, 7);

        // The shadow is at x = 1. The roof is in the larger view only.
        foreach (var (x, size) in new[] { (0, 4f), (1, 0.3f) })
        {
            (camera.Transform.Position, camera.OrthographicSize) = (new Vector3(x, 10, 0), size);
            // Finds the column of x = 1 in either view: 32 + 1 * 32 / 4 = 40 in the large one, and
            // 32 in the small one, which is centred on the shadow and spans x = 0.7 to 1.3. The
            // roof ends at x = -0.25.
            int column = 32 + (int)((1 - x) * 32 / size);
            camera.CullDistances[7] = 0;
            float shaded = DrawFrame().GetPixel(column, 32).G;
            // The camera is about 8 units from the roof, which is beyond 5. A distance of 0, as
            // above, sets no limit.
            camera.CullDistances[7] = 5;
            float lit = DrawFrame().GetPixel(column, 32).G;
            Assert.True(shaded < lit * 0.8f, $"view of size {size}: lit {lit}, shaded {shaded}");
        }
    }

    [Fact]
    public void Transparent_objects_blend_over_the_nearest_opaque_one()
    {
        Put(BuiltInMeshes.Quad, FlatMaterial(Color.Green), new Vector3(0, 0, 3), new Vector3(2));
        Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), new Vector3(0, 0, 1), new Vector3(1));
        // With an alpha of 0.5, the overlap should hold about half of the colour behind the glass
        // and half of its own blue.
        var glass = FlatMaterial(new Color(0, 0, 1, 0.5f));
        glass.SetFloat("_SrcBlend", 5);
        glass.SetFloat("_DstBlend", 10);
        glass.RenderQueue = 3000;
        Put(BuiltInMeshes.Quad, glass, new Vector3(0.5f, 0, 0), new Vector3(1));

        var picture = DrawFrame();
        // Column 20 shows the red quad alone, since the glass begins at column 32. Column 40 has
        // glass over red, not over the green quad behind it. Row 4 is below both of them, where
        // only the green quad reaches.
        Assert.True(picture.GetPixel(20, 32) is { R: > 0.7f, B: < 0.1f });
        Assert.True(picture.GetPixel(40, 32) is { R: > 0.4f, B: > 0.4f });
        Assert.True(picture.GetPixel(32, 4) is { G: > 0.7f, R: < 0.1f });
    }

    [Fact]
    public void Sorting_layer_and_order_take_precedence_over_distance()
    {
        // The steps build on each other. Distance alone lets the nearer red quad win; a higher
        // order brings green forward; a higher layer outweighs that order; and a layer below the
        // default puts red behind again.
        var front = Put(BuiltInMeshes.Quad, Transparent(Color.Red), new Vector3(0, 0, 1), new Vector3(2));
        var back = Put(BuiltInMeshes.Quad, Transparent(Color.Green), new Vector3(0, 0, 2), new Vector3(2));
        AssertShows(Color.Red);
        back.SortingOrder = 1;
        AssertShows(Color.Green);
        front.SortingLayer = 1;
        AssertShows(Color.Red);
        front.SortingLayer = -1;
        AssertShows(Color.Green);
    }

    [Fact]
    public void A_sprite_renderer_uses_its_sprites_texture_whether_a_material_block_applies_to_one_slot_or_to_all()
    {
        var sprite = new GameObject("Sprite").AddComponent<SpriteRenderer>();
        MaterialBlock common = new(), own = new();
        common.SetColor("_Color", Color.Red);
        own.SetColor("_Color", Color.Blue);
        sprite.SetBlock(common);
        sprite.SetBlock(own, 0);
        var texture = new Texture2D(1, 1);
        // The sprite is assigned after both blocks, so its texture has to reach blocks that
        // already exist.
        sprite.Sprite = new Sprite(texture, new Rect(0, 0, 1, 1), default);
        Assert.Equal((Color.Blue, texture), Read());
        // Removing the block of slot 0 makes the common block apply to it, and this must carry the
        // sprite's texture as well.
        sprite.SetBlock(null, 0);
        Assert.Equal((Color.Red, texture), Read());

        (Color, Texture?) Read() => (sprite.BlockOf(0)!.GetColor("_Color"), sprite.BlockOf(0)!.GetTexture("_MainTex"));
    }

    [Fact]
    public void Each_material_draws_its_submesh_and_surplus_materials_draw_the_last_submesh_again()
    {
        var mesh = new Mesh { Vertices = BuiltInMeshes.Quad.Vertices };
        // The first submesh is the upper left triangle, the second the lower right one.
        mesh.SetIndices([0, 1, 2, 0, 2, 3], [new SubMesh(0, 3), new SubMesh(3, 3)]);
        var thing = Put(mesh, FlatMaterial(Color.Red), Vector3.Zero, new Vector3(2));
        // There are three materials for two submeshes. Slot 0 draws the first in red, slot 1 would
        // draw the second but is empty, and slot 2 is past the end and draws the second again, in
        // green.
        thing.SharedMaterials = [FlatMaterial(Color.Red), null, Transparent(Color.Green)];

        var picture = DrawFrame();
        Assert.True(picture.GetPixel(20, 44).R > 0.7f, "The first part wears the first material.");
        Assert.True(picture.GetPixel(44, 20).G > 0.7f, "A material past the last part draws that again, and an empty slot nothing.");
    }

    [Fact]
    public void Material_copies_of_a_renderer_are_destroyed_with_it_but_not_those_of_its_copies()
    {
        var thing = Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), Vector3.Zero, Vector3.One);
        thing.SharedMaterials = [FlatMaterial(Color.Red), null];
        // Reading Materials gives the renderer a copy of its own, marked by the suffix in the
        // name. Material must return this same copy and not make another, or the colour set below
        // would go to an object that the renderer doesn't use.
        var own = thing.Materials[0]!;
        Assert.Equal("Test/Flat (Instance)", own.Name);
        Assert.Same(own, thing.Material);
        own.Color = Color.Blue;
        var copy = GameObject.Instantiate(thing);
        // DestroyNow takes effect at once, so the next lines can check both sides: the renderer's
        // own material goes with it, while the clone keeps a blue material that is still alive.
        EngineObject.DestroyNow(thing.GameObject);
        Assert.True(own.IsDestroyed);
        Assert.Equal(Color.Blue, copy.SharedMaterial!.Color);
        Assert.False(copy.SharedMaterial.IsDestroyed);
    }

    [Fact]
    public void A_mesh_that_is_small_on_the_screen_is_drawn_with_the_triangles_of_a_lower_level_of_detail()
    {
        var mesh = new Mesh { Vertices = BuiltInMeshes.Quad.Vertices };
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        // Each argument is one further level. The first keeps the upper left triangle and the
        // second the lower right one, so the missing half tells which level was drawn.
        mesh.SetFarTriangles([0, 1, 2], [0, 2, 3]);
        var thing = Put(mesh, FlatMaterial(Color.Red), Vector3.Zero, new Vector3(1));
        Assert.True(DrawFrame().GetPixel(34, 29).R > 0.7f, "All of it is there when it is near.");

        // The quad now fills 0.25 / 2 = 1/8 of the image height and covers columns and rows 28 to
        // 36. At scale 1 it filled half.
        thing.Transform.LocalScale = new Vector3(0.25f);
        var picture = DrawFrame();
        Assert.True(picture.GetPixel(29, 34).R > 0.7f && picture.GetPixel(34, 29).R < 0.1f, "Only the first triangle is left from afar.");

        // It is now less than 4 pixels wide, about 30 to 34, which is why the probes move inwards.
        thing.Transform.LocalScale = new Vector3(0.12f);
        picture = DrawFrame();
        Assert.True(picture.GetPixel(30, 33).R < 0.1f && picture.GetPixel(33, 30).R > 0.7f, "And only the other one from still farther.");
    }

    [Theory]
    [InlineData(1, 1, 1, true)]
    [InlineData(-1, 1, 1, true)]
    [InlineData(-1, -1, 1, true)]
    [InlineData(1, 1, 0, true)]
    [InlineData(0, 1, 1, false)]
    public void Mirrored_and_flattened_objects_show_their_front_faces(float x, float y, float z, bool shows)
    {
        Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), Vector3.Zero, new Vector3(x, y, z));
        Assert.Equal(shows, DrawFrame().GetPixel(32, 32).R > 0.5f);
    }

    [Fact]
    public void Skinned_vertices_follow_bones_and_blend_shapes_and_stay_in_place_if_their_bone_is_missing()
    {
        var thing = PutSkinned();
        var picture = DrawFrame();
        // The left half stays at its place around column 20. The right edge moves from 0.5 to 0.9,
        // so column 58 (x = 0.81) is covered. The top is at row 48, below row 60.
        Assert.True(picture.GetPixel(20, 32).R > 0.5f && picture.GetPixel(58, 32).R > 0.5f && picture.GetPixel(32, 60).R < 0.1f);
        // A weight of 50 applies half of the shape: the top rises from 0.5 to 1 and passes row 60.
        thing.SetBlendShapeWeight(thing.Mesh!.FindBlendShape("Tall"), 50);
        Assert.True(DrawFrame().GetPixel(32, 60).R > 0.5f);
    }

    [Fact]
    public void BakeMesh_returns_vertices_moved_by_bones_and_blend_shapes()
    {
        var thing = PutSkinned();
        thing.SetBlendShapeWeight(thing.Mesh!.FindBlendShape("Tall"), 50);
        var baked = new Mesh();
        thing.BakeMesh(baked);
        // Vertex 2 starts at (0.5, 0.5, 0). The bone adds 0.4 to x, and half of the shape adds 0.5
        // to y.
        Assert.Equal(new Vector3(0.9f, 1, 0), baked.Vertices[2]);
    }

    [Fact]
    public void A_skinned_mesh_drawn_in_low_detail_by_one_camera_has_full_detail_in_the_next()
    {
        var mesh = new Mesh { Vertices = BuiltInMeshes.Quad.Vertices, BindPoses = [Matrix4x4.Identity] };
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        mesh.SetFarTriangles([0, 1, 2]);
        mesh.BoneWeights = [.. Enumerable.Repeat(new BoneWeight(Vector4.UnitX, 0), mesh.VertexCount)];
        var figure = new GameObject("Figure").AddComponent<SkinnedMeshRenderer>();
        figure.Mesh = mesh;
        figure.Bones = [figure.Transform];
        figure.SharedMaterial = FlatMaterial(Color.Red);

        var far = new GameObject("Far").AddComponent<Camera>();
        far.Transform.Position = camera.Transform.Position;
        (far.IsOrthographic, far.OrthographicSize, far.Depth) = (true, 9, camera.Depth - 1);
        var picture = DrawFrame();
        // One probe lies in each triangle, and (40, 24) is in the one that the far level lacks.
        Assert.True(picture.GetPixel(24, 40).R > 0.7f && picture.GetPixel(40, 24).R > 0.7f);
    }

    [Fact]
    public void Cameras_cull_objects_by_layer_by_distance_and_by_level_of_detail()
    {
        var thing = Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), Vector3.Zero, new Vector3(2));
        thing.GameObject.Layer = 7;
        AssertShows(Color.Red);
        // Clears only the bit of layer 7; the value -1 further down has all bits set and shows
        // every layer.
        camera.CullingMask = ~(1 << 7);
        AssertShows(Color.Black);
        camera.CullingMask = -1;
        // The object is 10 units away, beyond the limit of 5.
        camera.CullDistances[7] = 5;
        AssertShows(Color.Black);
        camera.CullDistances[7] = 0;

        var simple = Put(BuiltInMeshes.Quad, FlatMaterial(Color.Green), Vector3.Zero, new Vector3(2));
        var group = thing.GameObject.AddComponent<DetailGroup>();
        // A level applies while the object's share of the image height is at least its
        // ScreenHeight. The quad is 2 units high: at size 1 its share is 1 (red), at size 9 it is
        // 2 / 18 = 0.11 (green), and at size 50 it is 0.02, below the last level, so nothing is
        // drawn.
        group.Levels = [new DetailLevel { ScreenHeight = 0.4f, Renderers = [thing] }, new DetailLevel { ScreenHeight = 0.1f, Renderers = [simple] }];
        AssertShows(Color.Red);
        camera.OrthographicSize = 9;
        AssertShows(Color.Green);
        camera.OrthographicSize = 50;
        AssertShows(Color.Black);
    }

    [Fact]
    public void OnVisible_and_OnInvisible_are_called_even_if_the_renderer_is_disabled()
    {
        var thing = Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), Vector3.Zero, Vector3.One);
        var listener = thing.GameObject.AddComponent<ViewListener>();
        // Visibility depends on the bounds being in view and not on the renderer being drawn, so
        // the callbacks must still come.
        thing.Enabled = false;
        DrawFrame();
        Visibility.Notify();
        Assert.Equal((1, 0, true), (listener.Came, listener.Left, thing.IsVisible));
        // The view ends at x = 1, so this moves the object out of it.
        thing.Transform.Position = new Vector3(9, 0, 0);
        DrawFrame();
        Visibility.Notify();
        Assert.Equal((1, 1, false), (listener.Came, listener.Left, thing.IsVisible));
    }

    [Fact]
    public void Meshes_queued_with_FrameDraws_are_drawn_for_one_frame_only()
    {
        var block = new MaterialBlock();
        block.SetFloats("_Bright", [0, 1]);
        // The left instance takes the brightness 0 and stays dark, the right one takes 1.
        FrameDraws.DrawInstanced(BuiltInMeshes.Quad, 0, FlatMaterial(Color.Red), [Matrix4x4.CreateTranslation(-0.5f, 0, 0), Matrix4x4.CreateTranslation(0.5f, 0, 0)], block);
        // This draw is meant for the second camera only, which is disabled below. No green may
        // therefore appear in the image of the main camera.
        FrameDraws.DrawMesh(BuiltInMeshes.Quad, Matrix4x4.CreateTranslation(0, 0, -1), FlatMaterial(Color.Green), camera: new GameObject().AddComponent<Camera>());
        Camera.All[1].Enabled = false;
        var picture = DrawFrame();
        Assert.True(picture.GetPixel(48, 32).R > 0.5f && picture.GetPixel(16, 32).R < 0.1f && picture.GetPixel(32, 32).G < 0.1f);
        // Pixel 32 belongs to the right quad, so a black centre shows that the queue was emptied
        // after one frame.
        AssertShows(Color.Black);
    }

    [Fact]
    public void DrawSwarm_draws_transparent_instances_with_their_own_shader_values()
    {
        var block = new MaterialBlock();
        block.SetFloats("_Bright", [0, 1]);
        // Both instances get the same matrix and lie on top of each other. The left side is green
        // only if the second one reads its own brightness of 1 and not the 0 of the first.
        FrameDraws.DrawSwarm(BuiltInMeshes.Quad, 2, Matrix4x4.CreateTranslation(-0.5f, 0, 1), BuiltInMeshes.Quad.Bounds, Transparent(Color.Green), block);
        Put(BuiltInMeshes.Quad, Transparent(Color.Red), new Vector3(0.5f, 0, 0), Vector3.One);
        var picture = DrawFrame();
        AssertColor(Color.Green, picture, 16, 32, 0.25f);
        AssertColor(Color.Red, picture, 48, 32, 0.25f);
    }

    [Fact]
    public void Static_instances_have_their_own_shader_values_and_can_be_hidden_one_by_one()
    {
        using var still = PutInstances();
        AssertColor(Color.Green, DrawFrame(), 12, 32, 0.25f);
        // The second instance has a brightness of 0.5, and the range leaves room for tone mapping.
        Assert.InRange(DrawFrame().GetPixel(52, 32).G, 0.4f, 0.8f);

        // Only instance 0 changes. ShadowOnly takes it out of the image, and Everywhere brings it
        // back without creating the instances again.
        still.Show(0, Shown.ShadowOnly);
        AssertColor(Color.Black, DrawFrame(), 12, 32);
        still.Show(0, Shown.Everywhere);
        AssertColor(Color.Green, DrawFrame(), 12, 32, 0.25f);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Static_instances_disposed_twice_disappear_and_a_new_renderer_is_still_drawn()
    {
        var still = PutInstances();
        AssertColor(Color.Green, DrawFrame(), 12, 32, 0.25f);
        still.Dispose();
        // A repeated Dispose must have no effect on renderers created later. The next one is put
        // just where instance 0 was.
        still.Dispose();
        Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), new Vector3(-0.6f, 0, 1), new Vector3(1));
        var after = DrawFrame();
        AssertColor(Color.Red, after, 12, 32, 0.25f);
        AssertColor(Color.Black, after, 52, 32);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Cameras_skip_a_target_of_size_zero_until_it_is_resized()
    {
        Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), Vector3.Zero, new Vector3(2));
        var target = new RenderTexture(0, 0, depthBits: 24);
        camera.TargetTexture = target;
        // Rendering to an empty target has to return without an error. The same camera must draw
        // as soon as the description has a real size.
        camera.Render();
        target.Description = target.Description with { Width = 32, Height = 16 };
        camera.Render();
        var picture = new Texture2D(32, 16);
        picture.ReadFrom(target);
        AssertColor(Color.Red, picture, 16, 8);

        camera.TargetTexture = null;
        GraphicsDevice.SetScreenSize(0, 0);
        RenderLoop.Render();
        // The size must be restored before the next check, which draws to the screen and reads its
        // centre.
        GraphicsDevice.SetScreenSize(Size, Size);
        AssertShows(Color.Red);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_replacement_shader_draws_only_matching_render_types_with_their_current_texture()
    {
        var thing = Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), Vector3.Zero, new Vector3(2));
        thing.SharedMaterial!.SetTag("RenderType", "Ghost");
        const string text = "properties\n{\ncolor _Color = 1 1 1\n}\npass \"Ghost\"\n{\nvertex\n{\nvoid main() { gl_Position = toClip(toWorld(vertexPosition)); }\n}\nfragment\n{\nout vec4 color;\nvoid main() { color = _Color.grba; }\n}\n}";
        // The pass is named after the render type it replaces. It swaps the red and green channels
        // of the material's own colour, so a red object turns green only if the replacement ran
        // with the values of its material.
        camera.ReplacementShader = Shader.Parse("Test/Replacement", text, static _ => null);
        AssertShows(Color.Green);
        foreach (var texture in (Texture2D[])[Texture2D.White, Texture2D.Black])
        {
            thing.SharedMaterial.MainTexture = texture;
            Assert.Same(texture, thing.SharedMaterial.StandIn(camera.ReplacementShader)!.MainTexture);
        }

        // No pass of the replacement matches this tag, so the object is left out altogether.
        thing.SharedMaterial.SetTag("RenderType", "Opaque");
        AssertShows(Color.Black);
    }

    [Fact]
    public void Render_callbacks_run_before_image_effects()
    {
        var hook = camera.GameObject.AddComponent<PictureHook>();
        // The scene is empty, so green can come only from the image effect. This draws a single
        // frame, hence one round of calls below.
        AssertShows(Color.Green);
        Assert.Equal("cull draw after picture ", hook.Calls);
    }

    [Fact]
    public void A_render_callback_can_render_another_camera()
    {
        var mirror = new GameObject("Mirror").AddComponent<Camera>();
        // Disabled, the mirror renders only when the hook of the main camera calls it.
        mirror.Enabled = false;
        mirror.TargetTexture = new RenderTexture(16, 16);
        var inner = mirror.GameObject.AddComponent<PictureHook>();
        camera.GameObject.AddComponent<MirrorHook>().Mirror = mirror;
        var outer = camera.GameObject.AddComponent<PictureHook>();
        DrawFrame();
        // The inner rendering takes place within the outer camera's first callback. Each camera
        // must still get each call once and in order, so the nested rendering may not disturb the
        // state of the outer one.
        Assert.Equal(("cull draw after picture ", "cull draw after picture "), (inner.Calls, outer.Calls));
    }

    [Fact]
    public void Shader_warm_up_ends_when_a_complete_frame_is_drawn_or_the_camera_is_disabled()
    {
        Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), Vector3.Zero, new Vector3(2));
        camera.WarmUp();
        Assert.Equal(0, camera.Warmth);
        int frames = 0;
        // The limit of 50 ends the loop if the warm-up never completes, and the range check then
        // fails.
        for (; camera.Warmth < 1 && frames < 50; frames++) DrawFrame();
        Assert.InRange(frames, 1, 49);
        AssertShows(Color.Red);

        camera.WarmUp();
        // No frame is drawn after this. Disabling the camera must end the warm-up by itself, or
        // code that waits for Warmth to reach 1 would wait for ever.
        camera.Enabled = false;
        Assert.Equal(1, camera.Warmth);
    }

    [Fact]
    public void Rendering_a_frame_allocates_no_managed_memory()
    {
        new GameObject("Sun").AddComponent<Light>().Shadows = LightShadows.Soft;
        new GameObject("Lamp").AddComponent<Light>().Kind = LightKind.Point;
        var floor = Put(CreateFloor(), BuiltInMaterials.Lit, Vector3.Zero, new Vector3(8));
        var glass = Put(BuiltInMeshes.Quad, Transparent(Color.Red), Vector3.Zero, Vector3.One);
        var block = new MaterialBlock();
        // Moves an object, refills a block and queues a mesh, so that the paths for changed data
        // are measured too. It renders directly instead of calling DrawFrame, which returns a
        // picture.
        void Play()
        {
            floor.Transform.Position += new Vector3(0.01f, 0, 0);
            block.Clear();
            block.SetColor("_Color", Color.Green);
            glass.SetBlock(block);
            FrameDraws.DrawMesh(BuiltInMeshes.Quad, Matrix4x4.Identity, BuiltInMaterials.Sprite);
            RenderLoop.Render();
            Drawing.EndFrame();
        }

        // The first 20 rounds let code be compiled and caches and buffers grow. Only the 20 after
        // them are counted, and only for this thread.
        for (int i = 0; i < 20; i++) Play();
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 20; i++) Play();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Occlusion_culling_removes_hidden_objects_without_changing_the_image()
    {
        camera.IsOrthographic = false;
        // The fixed seed makes each run build the same scenes. Adding, removing or reordering
        // calls of Between changes everything that follows.
        var dice = new Random(7);
        int left = 0;
        for (int round = 0; round < 12; round++)
        {
            var all = new List<MeshRenderer>();
            for (int i = 0; i < 80; i++)
            {
                // The first four objects are large and serve as walls later. They are always
                // quads, because spheres come only at every eighth index, beginning with 7.
                float far = Between(-7, 30), size = i < 4 ? Between(3, 9) : Between(0.1f, 2);
                var one = Put(i % 8 == 7 ? BuiltInMeshes.Sphere : BuiltInMeshes.Quad, new Material(BuiltInMaterials.Lit) { Color = new Color(Between(0, 1), Between(0, 1), Between(0, 1)) }, new Vector3(Between(-6, 6), Between(-6, 6), far), new Vector3(size));
                one.Transform.EulerAngles = new Vector3(Between(-50, 50), Between(-50, 50), 0);
                all.Add(one);
            }

            byte[] plain = DrawFrame().EncodePng();
            int count = CountSeen();
            foreach (var wall in all[..4])
            {
                wall.GameObject.SetActive(false);
                // The flag is set while the object is inactive, so the renderer already has it
                // when it is enabled.
                wall.HidesOthers = true;
                wall.GameObject.SetActive(true);
            }

            // The images are compared byte for byte: removing an object of which even one pixel
            // shows would fail here.
            Assert.Equal(plain, DrawFrame().EncodePng());
            left += count - CountSeen();
            foreach (var one in all) EngineObject.DestroyNow(one.GameObject);
        }

        // Equal images alone would also result if nothing were culled, so a minimum over all 12
        // rounds is demanded.
        Assert.True(left > 40, $"{left} left out");

        float Between(float least, float most) => Mathx.Lerp(least, most, dice.NextSingle());
    }

    [Fact]
    public void Objects_behind_a_wall_that_crosses_the_near_plane_are_culled()
    {
        camera.IsOrthographic = false;
        var (eye, toRight) = (camera.Transform.Position, camera.Transform.Right);
        var wall = Put(BuiltInMeshes.Quad, BuiltInMaterials.Lit, eye + toRight, new Vector3(60, 60, 1));
        // The wall stands one unit to the right of the eye and faces sideways. Being 60 units
        // long, it runs past the camera and through the near plane. The right sphere, 4 units to
        // the side, is behind it; the left one is in the open.
        wall.Transform.Rotation = Mathx.LookRotation(toRight, Vector3.UnitY);
        Put(BuiltInMeshes.Sphere, BuiltInMaterials.Lit, eye + (camera.Transform.Forward * 12) + (toRight * 4), Vector3.One);
        Put(BuiltInMeshes.Sphere, BuiltInMaterials.Lit, eye + (camera.Transform.Forward * 12) - (toRight * 4), Vector3.One);
        Assert.Equal(3, CountSeen());
        wall.GameObject.SetActive(false);
        wall.HidesOthers = true;
        wall.GameObject.SetActive(true);
        // The wall itself and the left sphere remain.
        Assert.Equal(2, CountSeen());
    }

    [Fact]
    public void A_camera_limited_to_a_part_of_its_image_culls_the_objects_outside_this_part()
    {
        var (eye, toRight) = (camera.Transform.Position, camera.Transform.Right);
        var right = Put(BuiltInMeshes.Sphere, BuiltInMaterials.Lit, eye + (camera.Transform.Forward * 12) + (toRight * 4), Vector3.One);
        var left = Put(BuiltInMeshes.Sphere, BuiltInMaterials.Lit, eye + (camera.Transform.Forward * 12) - (toRight * 4), Vector3.One);
        foreach (bool isOrthographic in (bool[])[false, true])
        {
            (camera.IsOrthographic, camera.OrthographicSize, camera.Near) = (isOrthographic, 9, 2);
            // The part is found after the projection has been set, and again for each kind of
            // projection.
            camera.WatchedPart = camera.FindPart(left.Bounds);
            Assert.Equal(1, CountSeen());
            // WatchedPart is still the narrow one while FindPart runs, yet the result has to cover
            // both spheres.
            camera.WatchedPart = camera.FindPart(left.Bounds.Include(right.Bounds));
            Assert.Equal(2, CountSeen());
        }
    }

    /// <summary>
    /// Counts what passes culling for the main camera without drawing. Refresh comes first so that
    /// objects created, moved or switched since the last frame are taken into account. Walls count
    /// as well.
    /// </summary>
    private int CountSeen()
    {
        RenderWorld.Refresh();
        var results = new CullingResults();
        results.Fill(new CullingParameters(camera));
        return results.Items.Length;
    }

    [Fact]
    public void A_minimised_window_is_not_drawn_but_shader_warm_up_continues()
    {
        using var window = new Window("Test", Size, Size);
        // Drawing goes on in the context of the shared window; the new window is only minimised
        // and restored.
        SharedWindow!.MakeCurrent();
        var sign = Put(BuiltInMeshes.Quad, FlatMaterial(Color.Red), Vector3.Zero, new Vector3(2));
        AssertShows(Color.Red);
        window.Minimise();
        sign.SharedMaterial = FlatMaterial(Color.Green);
        // The old red image must remain although the material is now green, because nothing is
        // drawn while minimised.
        AssertShows(Color.Red);
        camera.WarmUp();
        for (int i = 0; camera.Warmth < 1; i++)
        {
            // Warm-up must finish within 20 frames although the image stands still; otherwise this
            // ends the loop.
            Assert.True(i < 20);
            DrawFrame();
        }

        sign.SharedMaterial = FlatMaterial(Color.Blue);
        window.Restore();
        AssertShows(Color.Blue);
    }

    /// <summary>
    /// Creates a renderer that is active at once and returns it for further changes. The material
    /// is shared, not copied, so changing it affects each object that uses it.
    /// </summary>
    private static MeshRenderer Put(Mesh mesh, Material material, Vector3 position, Vector3 scale)
    {
        var thing = new GameObject("Thing").AddComponent<MeshRenderer>();
        thing.Transform.Position = position;
        thing.Transform.LocalScale = scale;
        thing.Mesh = mesh;
        thing.SharedMaterial = material;
        return thing;
    }

    /// <summary>Creates 2000 green quads: a bright one on the left, a darker one on the right, and the others outside the view.</summary>
    private static StaticInstances PutInstances()
    {
        var own = new MaterialBlock();
        own.SetFloats("_Bright", [1, 0.5f]);
        var places = new Matrix4x4[2000];
        // The first two are at x = -0.6 and 0.6, around columns 13 and 51. The rest are at x =
        // 100, so that the batch is large but its brightness list needs values only for the
        // visible two.
        for (int i = 0; i < places.Length; i++) places[i] = Matrix4x4.CreateTranslation(i < 2 ? (i * 1.2f) - 0.6f : 100, 0, 1);
        return new StaticInstances(BuiltInMeshes.Quad, FlatMaterial(Color.Green), places, own);
    }

    /// <summary>Creates a quad with a blend shape, "Tall". Its right half follows a bone that has moved to the right; the bone of the left half is missing.</summary>
    private static SkinnedMeshRenderer PutSkinned()
    {
        var mesh = new Mesh { Vertices = BuiltInMeshes.Quad.Vertices };
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        // Vertices 0 and 1 are the left edge and use bone 0, which is null below. Vertices 2 and 3
        // are the right edge and use bone 1.
        mesh.BoneWeights = [new BoneWeight(Vector4.UnitX, 0), new BoneWeight(Vector4.UnitX, 0), new BoneWeight(Vector4.UnitX, 1), new BoneWeight(Vector4.UnitX, 1)];
        mesh.BindPoses = [Matrix4x4.Identity, Matrix4x4.Identity];
        // Only the two upper vertices, 1 and 2, have an offset, so the shape stretches the quad
        // upwards.
        mesh.AddBlendShape(new BlendShape("Tall", [default, Vector3.UnitY, Vector3.UnitY, default], []));
        var thing = new GameObject("Bent").AddComponent<SkinnedMeshRenderer>();
        thing.Mesh = mesh;
        thing.SharedMaterial = FlatMaterial(Color.Red);
        thing.OwnBounds = Bounds.FromCenter(Vector3.Zero, new Vector3(9));
        var bone = new GameObject("Bone").Transform;
        thing.Bones = [null, bone];
        // The bind pose is the identity, so the bone's position is added to its vertices as it is.
        bone.Position = new Vector3(0.4f, 0, 0);
        return thing;
    }

    /// <summary>
    /// Creates a horizontal square of one unit that faces up. The vertices run clockwise as seen
    /// from above, and the normals are given because lit materials need them for shading.
    /// </summary>
    private static Mesh CreateFloor()
    {
        var mesh = new Mesh
        {
            Vertices = [new Vector3(-0.5f, 0, -0.5f), new Vector3(-0.5f, 0, 0.5f), new Vector3(0.5f, 0, 0.5f), new Vector3(0.5f, 0, -0.5f)],
            Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY],
        };
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        return mesh;
    }

    /// <summary>
    /// Without depth writing, a nearer object can't block one that is drawn later, so the drawing
    /// order alone decides what shows. No blend factors are set here.
    /// </summary>
    private static Material Transparent(Color color)
    {
        var material = FlatMaterial(color);
        material.SetFloat("_ZWrite", 0);
        material.RenderQueue = 3000;
        return material;
    }

    /// <summary>Checks the centre of the image. Tone mapping makes full colours slightly softer.</summary>
    private static void AssertShows(Color color) => AssertColor(color, DrawFrame(), 32, 32, 0.25f);

    /// <summary>
    /// Counts the visibility callbacks, so that a test notices a repeated call as well as a missing
    /// one.
    /// </summary>
    private sealed class ViewListener : Behaviour
    {
        public int Came;
        public int Left;

        protected internal override void OnVisible() => Came++;

        protected internal override void OnInvisible() => Left++;
    }

    /// <summary>
    /// Renders a second camera from within the first one's callback. Mirror must be set before the
    /// first frame, as a null would throw here.
    /// </summary>
    private sealed class MirrorHook : Behaviour, ICameraHooks
    {
        public Camera? Mirror;

        public void OnBeforeCull() => Mirror!.Render();
    }

    /// <summary>
    /// Records the order of the camera callbacks as words in one string and replaces the image with
    /// plain green.
    /// </summary>
    private sealed class PictureHook : Behaviour, ICameraHooks, IImageEffect
    {
        public string Calls = "";

        public void OnBeforeCull() => Calls += "cull ";

        public void OnBeforeDraw() => Calls += "draw ";

        public void OnAfterDraw() => Calls += "after ";

        public void DrawEffect(RenderTexture source, RenderTexture target)
        {
            Calls += "picture ";
            // The source is ignored: a white texture tinted green fills the target, whatever the
            // scene contains.
            GraphicsDevice.Blit(Texture2D.White, target, FlatBlit);
        }

        /// <summary>
        /// Each access creates a new material.
        /// </summary>
        private static Material FlatBlit => new(Shader.Find("Engine/Sprite")) { Color = Color.Green };
    }
}

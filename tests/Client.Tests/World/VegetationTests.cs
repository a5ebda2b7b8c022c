/*
 * Draws small scenes with a camera that looks straight down, and counts the green pixels in the
 * left and right halves of the picture, which show the land west and east of the camera. The
 * constructor puts the camera at x 100 and stops the wind. The tests of grass and props judge
 * pictures from DrawFrame, while those of LocalWind and FlowerSeaHelper run frames and read what
 * these components leave in ShaderGlobals.
 */
using Client.Tests.Render;
using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;
using KX;

namespace Client.Tests.World;

/// <summary>Renders grass, flowers and instanced props from above.</summary>
public sealed class VegetationTests : DrawingTest
{
    public VegetationTests()
    {
        UseGamePipeline();
        // The orthographic size is half the height of the view, so a size of 16 shows x 84 to 116
        // in a square picture.
        camera.Transform.SetPositionAndRotation(new Vector3(100, 40, 100), Mathx.Euler(90, 0, 0));
        (camera.IsOrthographic, camera.OrthographicSize, camera.Background) = (true, 16, Color.Black);
        ShaderGlobals.SetVector("_WindDirection", default);
    }

    [Theory]
    [InlineData(true, "Valley/Sward")]
    [InlineData(false, "Valley/SwardPlain")]
    public void Grass_is_drawn_around_the_camera_but_not_at_all_when_the_view_is_larger_than_the_area_with_grass(bool isIndirect, string shader)
    {
        var square = new Mesh { Vertices = [new(-0.5f, 0, -0.5f), new(-0.5f, 0, 0.5f), new(0.5f, 0, 0.5f), new(0.5f, 0, -0.5f)], Colors = [White, White, White, White], Uvs = new Vector2[4] };
        square.SetTriangles([0, 1, 2, 0, 2, 3]);
        var data = new MGrassData { GrassMesh = square, GrassMat = new Material(ReadShader(shader)) };
        for (int i = 0; i < 256 * 256; i++)
        {
            var place = new Vector3((i / 256) + 0.5f, 0, (i % 256) + 0.5f);
            // One plant per square metre. Those from x 100.5 on get the id 1, the others 0, which
            // has nothing to draw, so the left half stays empty while the camera is at x 100.
            data.grassList.Add(new GrassConfig { id = place.X > 100 ? 1 : 0, pos = new Vector4(place, 1), color = new Vector4(0, 1, 0, 1), Attribute = new Vector4(0, 0, 1, 0) });
        }

        RenderSettings.Current.AmbientSky = Color.White;
        var grass = new GameObject("grass").AddComponent<GPUInstancingGrass>();
        (grass.grassData, grass.GameGrassMat, grass.IsIndirect) = (data, data.GrassMat, isIndirect);
        // Narrows the view to x 92 to 108, small enough for the area with grass.
        camera.OrthographicSize = 8;
        var picture = DrawFrame();
        Assert.True(Greens(picture, right: true) > 150, "Nothing grows.");
        Assert.Equal(0, Greens(picture, right: false));

        // Farther east there is grass on both sides.
        camera.Transform.Position += new Vector3(20, 0, 0);
        // The view now reaches from x 112 to 128, where all plants have the id 1.
        Assert.True(Greens(DrawFrame(), right: false) > 150, "It stays behind.");

        // When the camera shows more land than the area with grass, no grass is drawn.
        camera.OrthographicSize = 16;
        Assert.Equal(0, Greens(DrawFrame(), right: true));
        camera.OrthographicSize = 8;
        Assert.True(Greens(DrawFrame(), right: true) > 150, "It is gone for good.");
        grass.ClearCmdbuffer();
        grass.Enabled = false;
        Assert.Equal(0, Greens(DrawFrame(), right: true));
        Assert.Empty(errors);
    }

    [Fact]
    public void The_wind_texture_stores_the_bending_of_plants_where_the_hero_walks_and_fades_afterwards()
    {
        var wind = new GameObject("wind").AddComponent<LocalWind>();
        // Switched off while the material is set, so that the component is enabled with the
        // material in place.
        wind.Enabled = false;
        wind.windUpdateMaterial = new Material(ReadShader("Valley/Trodden"));
        wind.Enabled = true;
        // Eleven steps from x -41 to -38 lead past -39, the place that Look reads.
        for (int i = 0; i <= 10; i++) Walk(-41 + (i * 0.3f));
        var (walked, aside) = Look();
        Assert.True(walked is { A: > 0.5f, R: > 0.9f, B: < 0.6f }, $"He went east, and the picture says {walked}.");
        Assert.Equal(0, aside.A);
        // The hero stands for ten seconds (200 * 0.05) a metre from the place that Look reads, and
        // the trace there must fade to exactly 0.
        for (int i = 0; i < 200; i++) Walk(-38);
        Assert.Equal(0, Look().Walked.A);

        static void Walk(float x)
        {
            ShaderGlobals.SetVector("_MainPlayerPosition", new Vector4(x, 2, 100, 0));
            GameLoop.RunFrame(0.05);
        }

        static (Color Walked, Color Aside) Look()
        {
            var texture = (RenderTexture)ShaderGlobals.GetTexture("_WindTexture")!;
            var picture = new Texture2D(texture.Width, texture.Height);
            picture.ReadFrom(texture);
            return (At(-39, 100), At(-39, 103));

            // The texture covers x -60 to -30 and z 90 to 120 here, so x -39 is at 21 / 30 = 0.7
            // of its width. At z 103 the hero was three metres away.
            Color At(float x, float z) => picture.GetPixel((int)((x + 60) / 30 * texture.Width), (int)((z - 90) / 30 * texture.Height));
        }
    }

    [Fact]
    public void A_gust_crosses_the_sea_of_flowers_from_end_to_end()
    {
        var field = AddSquare(new Vector3(100, 0, 100), 20, "Engine/Lit", Color.Green).GameObject.AddComponent<FlowerSeaHelper>();
        field.Transform.Rotation = Mathx.Euler(90, 0, 0);
        (field.specalWindSpeed, field.specalWindLength) = (10, 5);
        var ways = new List<float>();
        // The gust moves 10 * 0.05 = 0.5 per frame, so its way from 115 to 90 takes about 50 of
        // the 170 frames.
        for (int i = 0; i < 170; i++)
        {
            GameLoop.RunFrame(0.05);
            if (ShaderGlobals.GetVector("_SpecalWindParams") is { Z: > 0 } gust) ways.Add(gust.Y);
        }

        // The field ends at 110 and the gust is 5 long, so it starts at 115, and the first value
        // is read after about one step.
        Assert.InRange(ways[0], 114, 115);
        Assert.InRange(ways.Min(), 89.4f, 90.6f);
        field.Enabled = false;
        Assert.Equal(default, ShaderGlobals.GetVector("_SpecalWindParams"));
    }

    /// <summary>Props that only the second culling camera sees cast shadows, but are not drawn.</summary>
    [Fact]
    public void Instanced_props_are_drawn_only_in_view_of_the_culling_camera()
    {
        var green = new Material(Shader.Find("Engine/Lit")) { Color = Color.Green };
        green.SetColor("_EmissionColor", Color.Green);
        // Both props lie within x 84 to 116, which the main camera shows, so only the culling can
        // keep them out of the picture. Each bounds vector holds a centre and, last, a size of 3.
        var data = new InstanceObjData { objCount = 2, objMesh = BuiltInMeshes.Quad, objMaterial = green };
        (data.objMatrix, data.objWorldBounds) = ([Lying(87), Lying(113)], [new Vector4(87, 0, 100, 3), new Vector4(113, 0, 100, 3)]);
        var view = AddCullingCamera("CullingCamera");
        AddCullingCamera("CullingCamera2");
        var system = new GameObject("things").AddComponent<InstanceObjSystem>();
        (system.info, system.mainCullingOrthographic) = (new InstanceObjInfo { objDatas = [data] }, true);
        // Count draws a frame of its own, so the pixels are counted in the second frame after a
        // change.
        DrawFrame();
        Assert.Equal((0, 0), Count());

        // Above the eastern prop, the culling camera sees that one and not the other, 26 metres
        // away.
        view.Transform.Position = new Vector3(113, 40, 100);
        DrawFrame();
        Assert.Equal((false, true), (Count().Left > 0, Count().Right > 0));
        EngineObject.DestroyNow(system.GameObject);
        Assert.Equal((0, 0), Count());

        (int Left, int Right) Count()
        {
            var picture = DrawFrame();
            return (Greens(picture, right: false), Greens(picture, right: true));
        }

        // The leftmost matrix acts first: the quad is scaled, laid flat and only then moved, so
        // its position is neither scaled nor turned.
        static Matrix4x4 Lying(float x) => Matrix4x4.CreateScale(4) * Matrix4x4.CreateRotationX(MathF.PI / 2) * Matrix4x4.CreateTranslation(x, 0, 100);
    }

    private Camera AddCullingCamera(string name)
    {
        var added = AddCamera(name);
        // Disabled, so that it draws nothing itself and serves only for culling.
        added.Enabled = false;
        added.Transform.SetParent(camera.Transform, keepWorldPlacement: false);
        return added;
    }

    private static Color32 White => new(255, 255, 255);

    /// <summary>
    /// Walks through one half of the picture row by row: with a Size of 64, i = 33 is column 1 of
    /// row 1, or column 33 for the right half. The limit on red keeps white and grey pixels from
    /// counting as green.
    /// </summary>
    private static int Greens(Texture2D picture, bool right) =>
        Enumerable.Range(0, Size * Size / 2).Count(i => picture.GetPixel((i % (Size / 2)) + (right ? Size / 2 : 0), i / (Size / 2)) is { G: > 0.3f, R: < 0.25f });
}

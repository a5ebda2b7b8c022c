/*
 * Checks how skies, the sun and light beams change over simulated time. The sky tests give each
 * sky a different number in its parameters and read it back from the cloud material, which shows
 * what is displayed and what is being blended in. The sun tests go through WorldLook, which finds
 * the light in the scene by itself.
 */
using Engine.Rendering;
using Holven;
using KX;
using KX.Game;

namespace Client.Tests.Lights;

public sealed class SkyTests : IDisposable
{
    /// <summary>
    /// The X component of the vector identifies a sky: 0, 1 and 2.
    /// </summary>
    private static readonly SkyboxHelper.SkyInfo clear = default, veils = new(null, Vector4.One), storm = new(null, new Vector4(2));

    private readonly SkyboxHelper sky = new GameObject("sky").AddComponent<SkyboxHelper>();
    private readonly MeshRenderer clouds = new GameObject("clouds").AddComponent<MeshRenderer>();

    public SkyTests()
    {
        RenderSettings.Current = new RenderSettings();
        // The other layers are not needed.
        clouds.SharedMaterial = BuiltInMaterials.Sprite;
        sky.nearCloud = clouds;
    }

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Sky_transitions_are_queued_and_setting_a_sky_cancels_them()
    {
        // The second transition has no duration but must wait for the first. After 0.5 seconds the
        // sky is still 0 with 1 coming in; after 1.5 seconds both are finished.
        sky.BlendToSkybox(clear, clear, veils, 1);
        sky.BlendToSkybox(clear, clear, storm, 0);
        Run(5);
        Assert.Equal((0, 1), (Shown, Next));
        Run(10);
        Assert.Equal(2, Shown);

        sky.BlendToSkybox(clear, clear, veils, 1);
        Run(5);
        // The blend is half done here. Running 1.5 seconds more shows that it does not resume.
        sky.SetSkybox(clear, clear, clear);
        Run(15);
        Assert.Equal(0, Shown);
    }

    private float Shown => clouds.Material!.GetVector("_SkyParams").X;

    private float Next => clouds.Material!.GetVector("_SkyParams2").X;

    private static void Run(int frames)
    {
        for (int i = 0; i < frames; i++) GameLoop.RunFrame(0.1);
    }

    [Fact]
    public void The_sun_moves_in_steps_so_that_shadows_can_be_cached()
    {
        var sun = new GameObject("sun").AddComponent<Light>().Transform;
        WorldLook.SetScene(new LookChange { SunDirection = new SunDirection(Mathx.Euler(30, 0, 0)) }, 0);
        int version = sun.Version;
        WorldLook.SetScene(new LookChange { SunDirection = new SunDirection(Mathx.Euler(30.05f, 0, 0)) }, 0);
        // A turn of 0.05 degrees must leave the transform untouched, while 0.2 degrees below has
        // to be applied.
        Assert.Equal(version, sun.Version);
        WorldLook.SetScene(new LookChange { SunDirection = new SunDirection(Mathx.Euler(30.2f, 0, 0)) }, 0);
        Assert.Equal(30.2f, sun.EulerAngles.X, 2);
    }

    [Fact]
    public void The_intensity_of_the_sun_can_be_raised_again_after_it_was_zero()
    {
        var sun = new GameObject("sun").AddComponent<Light>();
        // The change names no light, so one with zero intensity must still be found as the sun.
        foreach (float intensity in (ReadOnlySpan<float>)[1, 0, 2])
        {
            WorldLook.SetScene(new LookChange { Sun = new SunLook { sceneLightIntensity = intensity } }, 0);
            GameLoop.RunFrame(0.1);
        }

        Assert.Equal(2, sun.Intensity);
    }

    [Fact]
    public void The_triangles_of_a_light_beam_face_the_same_way_as_their_normals()
    {
        var beam = new GameObject("beam").AddComponent<FXLightbeam>();
        beam.Settings = new FXLightbeamSettings();
        beam.GenerateBeam();
        var mesh = beam.GetComponent<MeshRenderer>()!.Mesh!;
        // 1800 indices make 600 triangles.
        Assert.Equal((364, 1800), (mesh.VertexCount, mesh.Indices.Length));
        Assert.Equal(-10, mesh.Bounds.Min.Y);
        for (int i = 0; i < mesh.Indices.Length; i += 3)
        {
            var (a, b, c) = (mesh.Vertices[mesh.Indices[i]], mesh.Vertices[mesh.Indices[i + 1]], mesh.Vertices[mesh.Indices[i + 2]]);
            // The cross product of two edges gives the side that the winding faces; a positive dot
            // product means that the normal points to the same side.
            Assert.True(Vector3.Dot(Vector3.Cross(b - a, c - a), mesh.Normals[mesh.Indices[i]]) > 0, $"triangle {i / 3} looks the other way");
        }
    }
}

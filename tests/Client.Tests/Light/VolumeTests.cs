/*
 * Checks how lighting volumes and scene settings take over the sun, fog and ambient light and give
 * them back. The constructor sets up a sun and global fog with known values: intensity 2.6, fog
 * end 900 and ambient blue 0.7. AddBox creates volumes, and Stand moves the player by writing the
 * shader global that holds the position, runs frames and returns the resulting look.
 */
using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;
using KX;

namespace Client.Tests.Lights;

public sealed class VolumeTests : IDisposable
{
    private readonly Light sun = new GameObject("sun").AddComponent<Light>();
    private readonly GlobalSceneData air = new GameObject("air").AddComponent<GlobalSceneData>();

    public VolumeTests()
    {
        RenderSettings.Current = new RenderSettings { AmbientSky = new Color(0.1f, 0.3f, 0.7f) };
        (air.shadowLight, air.useGlobalFog, air.fogEnd) = (sun, true, 900);
        sun.Intensity = 2.6f;
    }

    public void Dispose() => Scenes.DestroyAll();

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Light_and_fog_blend_to_those_of_a_volume_on_entering_and_back_on_leaving(float seconds)
    {
        AddBox(20, seconds, light: 0.3f);
        Assert.Equal((2.6f, 900, 0.7f), Stand(0, 0.1f));
        // Two frames into a transition of one second, the light must be strictly between 2.6 and
        // 0.3. With no duration it has already arrived, so the check is skipped.
        var halfway = Stand(21, 0.1f);
        if (seconds > 0) Assert.InRange(halfway.Light, 0.31f, 2.59f);
        Assert.Equal((0.3f, 30, 0.5f), Stand(23, seconds));
        Assert.Equal((2.6f, 900, 0.7f), Stand(26, seconds + 0.1f));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void After_the_player_has_left_a_lighting_volume_other_code_can_change_the_sunlight(float seconds)
    {
        AddBox(20, seconds, light: 0.3f);
        Stand(23, seconds);
        Stand(26, seconds + 0.1f);
        // The volume's transition back is complete here, so it must no longer write to the sun and
        // overwrite this value.
        sun.Intensity = 1;
        Assert.Equal(1, Stand(27, 0.1f).Light);
    }

    /// <summary>Parts of a level are loaded and unloaded, together with their volumes, while the player is inside.</summary>
    [Fact]
    public void Where_lighting_volumes_overlap_the_one_that_was_enabled_first_applies()
    {
        var older = AddBox(20, 0, light: 0.3f);
        var younger = AddBox(22, 0, light: 0.6f);
        Assert.Equal(0.3f, Stand(21, 0.1f).Light);
        EngineObject.DestroyNow(older);
        Assert.Equal(0.6f, Stand(21, 0.1f).Light);
        // The newest volume does not win: the one at x = 22 has now been enabled longest, so its
        // 0.6 stays.
        AddBox(21, 0, light: 0.9f);
        Assert.Equal(0.6f, Stand(21, 0.1f).Light);
        Assert.Equal(2.6f, Stand(0, 0.1f).Light);

        Stand(21, 0.1f);
        // The player stays where he is, so the destruction of the volumes alone has to restore the
        // light. ToList completes the search before the first object is destroyed.
        Scenes.Active.Roots.Where(static root => root.Name == "box").ToList().ForEach(EngineObject.DestroyNow);
        Assert.Equal((2.6f, 900, 0.7f), Stand(21, 0.1f));
    }

    [Fact]
    public void Fog_and_ambient_light_change_with_the_active_scene()
    {
        var near = AddScene("near", 100);
        var far = AddScene("far", 200);
        Assert.Equal((200, 200), Look());
        Scenes.SetActive(near);
        Assert.Equal((100, 100), Look());
        // Destroying the active scene makes the remaining one active, and its look has to follow.
        Scenes.Destroy(near);
        Assert.Equal((200, 200), Look());

        static Scene AddScene(string name, float fog)
        {
            var scene = Scenes.Create(name);
            Scenes.SetActive(scene);
            var air = new GameObject("air");
            // The object is inactive while it is configured, so its components are first enabled
            // with their final values.
            air.SetActive(false);
            air.AddComponent<SceneEnvironment>().Settings = new RenderSettings { AmbientIntensity = fog };
            var data = air.AddComponent<GlobalSceneData>();
            (data.useGlobalFog, data.fogEnd) = (true, fog);
            air.SetActive(true);
            return scene;
        }

        (float, float) Look()
        {
            GameLoop.RunFrame(0.05);
            return (RenderSettings.Current.FogEnd, RenderSettings.Current.AmbientIntensity);
        }
    }

    /// <summary>Adds a volume that is 8 metres wide and slightly rotated.</summary>
    /// <param name="seconds">The transition time.</param>
    /// <param name="light">The intensity of the sun in the volume.</param>
    private static GameObject AddBox(float x, float seconds, float light)
    {
        var box = new GameObject("box");
        // The rotated box covers the x axis for about 4 / cos 20° = 4.26 metres on either side of
        // its centre. For x = 20 that is 15.7 to 24.3, so 21 and 23 are inside and 26 is outside.
        box.Transform.SetPositionAndRotation(new Vector3(x, 0, 0), Mathx.Euler(0, 20, 0));
        box.Transform.LocalScale = new Vector3(8);
        var volume = box.AddComponent<VolumeSceneData>();
        (volume.transitionTime, volume.sun.sceneLightIntensity, volume.ambient.sceneAmbientSky) = (seconds, light, new Color(0.1f, 0.2f, 0.5f));
        return box;
    }

    /// <summary>Moves the player to a position on the x axis, and returns the lighting after some seconds.</summary>
    private (float Light, float FogEnd, float Ambient) Stand(float x, float seconds)
    {
        ShaderGlobals.SetVector(KeywordStrings.MainPlayerPosition, new Vector4(x, 0, 0, 0));
        // The second condition guarantees one frame even for zero seconds; 0.1 seconds make two
        // frames.
        for (float passed = 0; passed < seconds || passed == 0; passed += 0.05f) GameLoop.RunFrame(0.05);
        return (sun.Intensity, RenderSettings.Current.FogEnd, RenderSettings.Current.AmbientSky.B);
    }
}

/*
 * Checks how QualitySettingsHelper passes its settings on to the main camera, its bloom and the
 * ocean. The helper is static, so the tests prepare the scene objects it looks for, call a setter,
 * and read the result from the component or a getter. Dispose clears scenes and stored settings
 * after each test, so that no state is handed on.
 */
using Addons.Ocean;
using Engine.Rendering;
using KX.Game;
using KX.Utility;

namespace Client.Tests.Render;

public sealed class QualityTests : IDisposable
{
    public void Dispose()
    {
        Scenes.DestroyAll();
        StoredSettings.DeleteAll();
    }

    [Fact]
    public void Quality_settings_apply_to_the_camera_bloom_and_ocean_and_are_ignored_while_these_are_missing()
    {
        QualitySettingsHelper.SetMainCameraDepthMode(1);
        QualitySettingsHelper.SetMBloomBgIntensity(2);
        QualitySettingsHelper.SetOceanShaderMode(1);
        // None of the three values set before is kept: the getters answer zero or false while
        // there is no camera or ocean.
        Assert.Equal((0, 0f, 0, false), (QualitySettingsHelper.GetMainCameraDepthMode(), QualitySettingsHelper.GetMBloomBgIntensity(),
            QualitySettingsHelper.GetOceanShaderMode(), QualitySettingsHelper.GetOceanEnabled()));

        // The tag makes this the main camera that the helper looks for.
        var camera = new GameObject("camera", typeof(Camera), typeof(BloomOptimized)) { Tag = Camera.MainTag };
        // The number is taken as a set of flags, so 5 asks for two kinds of depth picture at once.
        QualitySettingsHelper.SetMainCameraDepthMode(5);
        Assert.Equal(DepthPictures.Depth | DepthPictures.Motion, camera.GetComponent<Camera>()!.DepthPictures);
        QualitySettingsHelper.SetBloomHDRMode(false);
        Assert.Equal(2, camera.GetComponent<BloomOptimized>()!.hdrMode);

        var sea = new GameObject("sea").AddComponent<OceanRenderer>();
        // Destroying a second ocean must not make the helper lose the first.
        EngineObject.DestroyNow(new GameObject("another sea", typeof(OceanRenderer)));
        QualitySettingsHelper.SetOceanReflectQuality(2);
        Assert.Equal(0, QualitySettingsHelper.GetOceanReflectQuality());
        QualitySettingsHelper.SetOceanEnabled(false);
        // Switching the ocean off deactivates its whole object, not just the component.
        Assert.False(sea.GameObject.ActiveSelf);
    }

    /// <summary>
    /// The upper limit of 1.5 is itself accepted. Just above it, or just below zero, the old value
    /// of 0.9 stays.
    /// </summary>
    [Theory]
    [InlineData(1.5f, 1.5f)]
    [InlineData(1.51f, 0.9f)]
    [InlineData(-0.01f, 0.9f)]
    public void A_bloom_threshold_out_of_range_is_ignored(float set, float then)
    {
        _ = new GameObject("camera", typeof(Camera), typeof(BloomOptimized)) { Tag = Camera.MainTag };
        QualitySettingsHelper.SetMBloomDefaultThreshold(set);
        Assert.Equal(then, QualitySettingsHelper.GetMBloomDefaultThreshold());
    }

    [Fact]
    public void LOD_and_shadow_distances_have_defaults_and_the_LOD_distance_can_be_changed()
    {
        Assert.Equal((15, 40, 10), (QualitySettingsHelper.GetShaderLOD1Distance(), QualitySettingsHelper.GetShaderLOD2Distance(), QualitySettingsHelper.GetShadowReciveDistance()));
        QualitySettingsHelper.SetShaderLOD1Distance(20);
        Assert.Equal(20, QualitySettingsHelper.GetShaderLOD1Distance());
    }
}

using CustomPipeline;
using Engine.Rendering;
using KX.Game;
using Scripting;

namespace KX;

/// <summary>The lighting and fog of the world: the settings of the scene, and temporary overrides. The latest active override wins.</summary>
/// <remarks>
/// The sun's light and direction, the light for characters, ambient light, fog, height fog and the sky are overridden independently.
/// </remarks>
[Exposed]
public static class WorldLook
{
    /// <summary>The lights with an override or a transition: the sun, and others that overrides name.</summary>
    private static readonly List<LightLayers> lights = [];
    private static readonly LightingLayer<AmbientLook> ambient = new();
    private static readonly LightingLayer<FogSetting> fog = new();
    private static readonly LightingLayer<HollowFog> hollowFog = new();
    private static readonly LightingLayer<SkyLook> sky = new();
    private static readonly LightingLayer<AreaLighting> areaLighting = new();

    /// <summary>The active overrides, the oldest first. Where several change the same part, the last one wins.</summary>
    private static readonly List<LookOverride> overrides = [];

    private static LitScene? lit;

    static WorldLook() => GameLoop.Add(FramePhase.AfterFrame, Update);

    /// <summary>Sets the lighting of the scene itself, as the time of day does. Overridden parts change only when the override ends.</summary>
    /// <remarks>Values for the sun apply to the scene's own sun. Those for the light for characters are ignored.</remarks>
    /// <param name="seconds">The duration of the transition.</param>
    public static void SetScene(in LookChange look, float seconds)
    {
        var scene = GetCurrentScene();
        if ((look.Sun is not null || look.SunDirection is not null) && scene.FindSun() is { } sun) GetLayers(scene, sun).SetScene(look.Sun, look.SunDirection, seconds);
        ambient.SetScene(scene, look.Ambient, seconds);
        fog.SetScene(scene, look.Fog, seconds);
        hollowFog.SetScene(scene, look.HollowFog, seconds);
        sky.SetScene(scene, look.Sky, seconds);
        areaLighting.SetScene(scene, look.AreaLighting, seconds);
    }

    /// <summary>Sets the lighting of the scene from a script's table, which <see cref="LookChange.FromLua"/> describes.</summary>
    /// <param name="seconds">The duration of the transition.</param>
    [Exposed] public static void SetScene(LuaTable look, float seconds) => SetScene(LookChange.FromLua(look), seconds);

    /// <summary>
    /// Overrides the lighting until the returned object is disposed. Then it blends back to an older override or, without one, to the settings that
    /// the scene has by then.
    /// </summary>
    /// <param name="seconds">The duration of each of the two transitions.</param>
    internal static IDisposable Override(in LookChange look, float seconds)
    {
        var lightingOverride = new LookOverride(look, seconds);
        var scene = GetCurrentScene();
        overrides.Add(lightingOverride);
        ApplyOverrides(scene, seconds);
        return lightingOverride;
    }

    private static void RemoveOverride(LookOverride lightingOverride)
    {
        if (overrides.Remove(lightingOverride)) ApplyOverrides(GetCurrentScene(), lightingOverride.Seconds);
    }

    private static void ApplyOverrides(LitScene scene, float seconds)
    {
        var look = default(LookChange);
        var (sun, figureLight) = (scene.FindSun(), default(Light));
        foreach (var lightingOverride in overrides)
        {
            var top = lightingOverride.Look;
            look = look.CombineWith(top);
            (sun, figureLight) = (top.SunLight.OrNull() ?? sun, top.FigureLight.OrNull() ?? figureLight);
            if (sun is not null && (top.Sun is not null || top.SunDirection is not null)) GetLayers(scene, sun).AddOverride(top.Sun, top.SunDirection);
            if (figureLight is not null && top.Figures is { } figures) GetLayers(scene, figureLight).AddOverride(figures.ToSunLook(), null);
        }

        foreach (var light in lights) light.ApplyOverride(seconds);
        ambient.Override(scene, look.Ambient, seconds);
        fog.Override(scene, look.Fog, seconds);
        hollowFog.Override(scene, look.HollowFog, seconds);
        sky.Override(scene, look.Sky, seconds);
    }

    private static void Update()
    {
        if (overrides.Count == 0 && lights.Count == 0 && ambient.IsIdle && fog.IsIdle && hollowFog.IsIdle && sky.IsIdle && areaLighting.IsIdle) return;
        var scene = GetCurrentScene();
        foreach (var light in lights) light.Update(Time.DeltaTime);
        lights.RemoveAll(static light => light.IsIdle);
        ambient.Update(scene, Time.DeltaTime);
        fog.Update(scene, Time.DeltaTime);
        hollowFog.Update(scene, Time.DeltaTime);
        sky.Update(scene, Time.DeltaTime);
        areaLighting.Update(scene, Time.DeltaTime);
    }

    /// <summary>Returns the objects of the current scene. After a change of scene, first moves the overrides to the new one.</summary>
    private static LitScene GetCurrentScene()
    {
        if (lit is { IsShown: false }) ChangeScene(lit);
        return lit ??= LitScene.FindCurrent();
    }

    private static LightLayers GetLayers(LitScene scene, Light light)
    {
        foreach (var known in lights)
            if (known.IsFor(light)) return known;
        var layers = new LightLayers(scene, light);
        lights.Add(layers);
        return layers;
    }

    /// <summary>Moves the overrides to the current scene, and restores the original lighting of the scene that was left.</summary>
    private static void ChangeScene(LitScene left)
    {
        foreach (var light in lights) light.Restore();
        lights.Clear();
        ambient.RestoreScene(left);
        fog.RestoreScene(left);
        hollowFog.RestoreScene(left);
        sky.RestoreScene(left);
        areaLighting.RestoreScene(left);
        DistantSceneLighting.AreaFactors = (Color.White, Color.White);

        lit = LitScene.FindCurrent();
        if (overrides.Count > 0) ApplyOverrides(lit, overrides[^1].Seconds);
    }

    /// <summary>An override of the lighting, which ends when it is disposed.</summary>
    private sealed class LookOverride(in LookChange look, float seconds) : IDisposable
    {
        public LookChange Look { get; } = look;

        public float Seconds => seconds;

        public void Dispose() => RemoveOverride(this);
    }
}

using CustomPipeline;
using KX.Game;
using Scripting;

namespace KX;

/// <summary>The lighting and fog of the world: the settings of the scene, and temporary overrides, of which the latest one wins.</summary>
/// <remarks>The sun's light and direction, the light for characters, ambient light, fog, height fog and the sky are overridden independently.</remarks>
[Exposed]
public static class WorldLook
{
    private static readonly LightingLayer<SunLook> sun = new();
    private static readonly LightingLayer<FigureLook> figures = new();
    private static readonly LightingLayer<SunDirection> sunDirection = new();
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
    /// <param name="seconds">The duration of the transition.</param>
    public static void SetScene(in LookChange look, float seconds)
    {
        var scene = GetCurrentScene(look);
        sun.SetScene(scene, look.Sun, seconds);
        figures.SetScene(scene, look.Figures, seconds);
        sunDirection.SetScene(scene, look.SunDirection, seconds);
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
        var scene = GetCurrentScene(look);
        overrides.Add(lightingOverride);
        ApplyOverrides(scene, seconds);
        return lightingOverride;
    }

    private static void RemoveOverride(LookOverride lightingOverride)
    {
        if (overrides.Remove(lightingOverride)) ApplyOverrides(GetCurrentScene(default), lightingOverride.Seconds);
    }

    private static void ApplyOverrides(LitScene scene, float seconds)
    {
        var look = default(LookChange);
        foreach (var lightingOverride in overrides) look = look.CombineWith(lightingOverride.Look);
        sun.Override(scene, look.Sun, seconds);
        figures.Override(scene, look.Figures, seconds);
        sunDirection.Override(scene, look.SunDirection, seconds);
        ambient.Override(scene, look.Ambient, seconds);
        fog.Override(scene, look.Fog, seconds);
        hollowFog.Override(scene, look.HollowFog, seconds);
        sky.Override(scene, look.Sky, seconds);
    }

    private static void Update()
    {
        if (overrides.Count == 0 && sun.IsIdle && figures.IsIdle && sunDirection.IsIdle && ambient.IsIdle && fog.IsIdle && hollowFog.IsIdle && sky.IsIdle && areaLighting.IsIdle) return;
        var scene = GetCurrentScene(default);
        sun.Update(scene, Time.DeltaTime);
        figures.Update(scene, Time.DeltaTime);
        sunDirection.Update(scene, Time.DeltaTime);
        ambient.Update(scene, Time.DeltaTime);
        fog.Update(scene, Time.DeltaTime);
        hollowFog.Update(scene, Time.DeltaTime);
        sky.Update(scene, Time.DeltaTime);
        areaLighting.Update(scene, Time.DeltaTime);
    }

    /// <summary>Returns the lights and settings of the current scene. After a change of scene, first moves the overrides to the new one.</summary>
    /// <param name="look">The change to apply. It can choose the lights to change.</param>
    private static LitScene GetCurrentScene(in LookChange look)
    {
        if (lit is { IsShown: false }) ChangeScene(lit);
        return lit = ChooseLights(lit ?? LitScene.FindCurrent(), look);
    }

    /// <summary>
    /// Returns the scene with the lights that a change chooses. Lights with an override or a transition stay, since they still have to be restored.
    /// </summary>
    private static LitScene ChooseLights(LitScene scene, in LookChange look)
    {
        if ((look.Sun is not null || look.SunDirection is not null) && sun.IsIdle && sunDirection.IsIdle) scene = scene.WithSun(look.SunLight);
        if (look.Figures is not null && figures.IsIdle) scene = scene.WithFigures(look.FigureLight);
        return scene;
    }

    /// <summary>Moves the overrides to the current scene, and restores the original lighting of the scene that was left.</summary>
    private static void ChangeScene(LitScene left)
    {
        sun.RestoreScene(left);
        figures.RestoreScene(left);
        sunDirection.RestoreScene(left);
        ambient.RestoreScene(left);
        fog.RestoreScene(left);
        hollowFog.RestoreScene(left);
        sky.RestoreScene(left);
        areaLighting.RestoreScene(left);
        DistantSceneLighting.AreaFactors = (Color.White, Color.White);

        // Begins the overrides again in their order, since each may name lights.
        lit = LitScene.FindCurrent();
        LookOverride[] active = [.. overrides];
        overrides.Clear();
        foreach (var lightingOverride in active)
        {
            lit = ChooseLights(lit, lightingOverride.Look);
            overrides.Add(lightingOverride);
            ApplyOverrides(lit, active[^1].Seconds);
        }
    }

    /// <summary>An override of the lighting, which ends when it is disposed.</summary>
    private sealed class LookOverride(in LookChange look, float seconds) : IDisposable
    {
        public LookChange Look { get; } = look;

        public float Seconds => seconds;

        public void Dispose() => RemoveOverride(this);
    }
}

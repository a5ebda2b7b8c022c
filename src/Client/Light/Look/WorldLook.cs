using CustomPipeline;
using KX.Game;
using Scripting;

namespace KX;

/// <summary>The light and the air of the world: what the scene says, and over it whoever asked last to have it otherwise.</summary>
/// <remarks>The sun's light and its way, the light for figures, ambient light, fog, the fog in the hollows and the sky are covered each by itself.</remarks>
[Exposed]
public static class WorldLook
{
    private static readonly LightingLayer<SunLook> sun = new();
    private static readonly LightingLayer<FigureLook> figures = new();
    private static readonly LightingLayer<SunDirection> sunWay = new();
    private static readonly LightingLayer<AmbientLook> ambient = new();
    private static readonly LightingLayer<FogSetting> fog = new();
    private static readonly LightingLayer<HollowFog> hollowFog = new();
    private static readonly LightingLayer<SkyLook> sky = new();
    private static readonly LightingLayer<AreaLighting> place = new();

    /// <summary>Those who want it otherwise, the last one on top.</summary>
    private static readonly List<LookOverride> overrides = [];

    private static LitScene? lit;

    static WorldLook() => GameLoop.Add(FramePhase.AfterFrame, Update);

    /// <summary>Says how the scene itself is. The day goes on, also while one stands in a cave.</summary>
    public static void SetScene(in LookChange look, float seconds)
    {
        var scene = Enter(look);
        sun.SetScene(scene, look.Sun, seconds);
        figures.SetScene(scene, look.Figures, seconds);
        sunWay.SetScene(scene, look.SunDirection, seconds);
        ambient.SetScene(scene, look.Ambient, seconds);
        fog.SetScene(scene, look.Fog, seconds);
        hollowFog.SetScene(scene, look.HollowFog, seconds);
        sky.SetScene(scene, look.Sky, seconds);
        place.SetScene(scene, look.Place, seconds);
    }

    /// <summary>The same for a script, whose table has what <see cref="LookChange"/> takes from it.</summary>
    [Exposed] public static void SetScene(LuaTable look, float seconds) => SetScene(LookChange.FromLua(look), seconds);

    /// <summary>Has it otherwise until the answer is let go of. That leads back to what the scene says by then.</summary>
    internal static IDisposable Override(in LookChange look, float seconds)
    {
        var cover = new LookOverride(look, seconds);
        var scene = Enter(look);
        overrides.Add(cover);
        ApplyOverrides(scene, seconds);
        return cover;
    }

    private static void RemoveOverride(LookOverride cover)
    {
        if (overrides.Remove(cover)) ApplyOverrides(Enter(default), cover.Seconds);
    }

    private static void ApplyOverrides(LitScene scene, float seconds)
    {
        var look = default(LookChange);
        foreach (var cover in overrides) look = look.Under(cover.Look);
        sun.Override(scene, look.Sun, seconds);
        figures.Override(scene, look.Figures, seconds);
        sunWay.Override(scene, look.SunDirection, seconds);
        ambient.Override(scene, look.Ambient, seconds);
        fog.Override(scene, look.Fog, seconds);
        hollowFog.Override(scene, look.HollowFog, seconds);
        sky.Override(scene, look.Sky, seconds);
    }

    private static void Update()
    {
        if (overrides.Count == 0 && sun.IsIdle && figures.IsIdle && sunWay.IsIdle && ambient.IsIdle && fog.IsIdle && hollowFog.IsIdle && sky.IsIdle && place.IsIdle) return;
        var scene = Enter(default);
        sun.Update(scene, Time.DeltaTime);
        figures.Update(scene, Time.DeltaTime);
        sunWay.Update(scene, Time.DeltaTime);
        ambient.Update(scene, Time.DeltaTime);
        fog.Update(scene, Time.DeltaTime);
        hollowFog.Update(scene, Time.DeltaTime);
        sky.Update(scene, Time.DeltaTime);
        place.Update(scene, Time.DeltaTime);
    }

    /// <summary>Finds the scene that is shown. One that was left gets back what it says itself, and what covered it goes over to the new one.</summary>
    private static LitScene Enter(in LookChange look)
    {
        if (lit is { IsShown: true } && (look.Sun is null || !sun.IsIdle)) return lit;
        if (lit is null or { IsShown: true }) return lit = LitScene.Find(look, lit?.Sun);

        sun.Leave(lit);
        figures.Leave(lit);
        sunWay.Leave(lit);
        ambient.Leave(lit);
        fog.Leave(lit);
        hollowFog.Leave(lit);
        sky.Leave(lit);
        place.Leave(lit);
        DistantSceneLighting.Left = (Color.White, Color.White);
        lit = LitScene.Find(overrides.Count > 0 ? overrides[0].Look : look);
        if (overrides.Count > 0) ApplyOverrides(lit, overrides[^1].Seconds);
        return lit;
    }

    /// <summary>Somebody's wish, until he lets go of it.</summary>
    private sealed class LookOverride(in LookChange look, float seconds) : IDisposable
    {
        public LookChange Look { get; } = look;

        public float Seconds => seconds;

        public void Dispose() => RemoveOverride(this);
    }
}

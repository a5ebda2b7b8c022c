using Engine.Graphics;
using KX.Core;
using KX.Utility;

namespace KX.Game;

/// <summary>From how far away models become simpler and lose their shadows, as the player has it.</summary>
public class ShaderView : View
{
    public const string MATERIAL_LOD1_DISTANCE_KEY = "MATERIAL_LOD1_DISTANCE";
    public const string MATERIAL_LOD2_DISTANCE_KEY = "MATERIAL_LOD2_DISTANCE";
    public const string QUALITY_SHADOW_RECIVE_DISTANCE_KEY = "QUALITY_SHADOW_RECIVE_DISTANCE";
    public const float DEFAULT_MATERIAL_LOD1_DISTANCE = 15;
    public const float DEFAULT_MATERIAL_LOD2_DISTANCE = 40;
    public const float DEFAULT_MATERIAL_SHADOW_RECIVE_DISTANCE = 10;

    public static float Lod1Distance => PrefsUtil.GetFloat(MATERIAL_LOD1_DISTANCE_KEY, DEFAULT_MATERIAL_LOD1_DISTANCE);

    public static float Lod2Distance => PrefsUtil.GetFloat(MATERIAL_LOD2_DISTANCE_KEY, DEFAULT_MATERIAL_LOD2_DISTANCE);

    public static float ShadowReciveDistance => PrefsUtil.GetFloat(QUALITY_SHADOW_RECIVE_DISTANCE_KEY, DEFAULT_MATERIAL_SHADOW_RECIVE_DISTANCE);

    /// <summary>Stores the distances, so that defaults become the player's own.</summary>
    /// <param name="resave">False changes nothing.</param>
    public static void InitLODQuality(bool resave)
    {
        if (!resave) return;
        PrefsUtil.SetFloat(MATERIAL_LOD1_DISTANCE_KEY, Lod1Distance);
        PrefsUtil.SetFloat(MATERIAL_LOD2_DISTANCE_KEY, Lod2Distance);
        PrefsUtil.SetFloat(QUALITY_SHADOW_RECIVE_DISTANCE_KEY, ShadowReciveDistance);
    }

    // ---- The whole world darkens, and figures stand out from it ----------------------------------------------

    public static void EnableGlobalDarkWorld(bool active) => ShaderGlobals.SetKeyword("_DARKWORLD_ON", active);

    /// <param name="value">How much light is left: 1 leaves all.</param>
    public static void ChangeGlobalDardWorldValue(float value) => ShaderGlobals.SetFloat("_DarkWorldScale", value);
}

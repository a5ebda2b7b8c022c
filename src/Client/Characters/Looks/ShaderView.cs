using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>How a model dissolves: by fire, or to dust like stone.</summary>
public enum DissolveMode
{
    BurnEffect = 0,
    StoneEffect = 1,
}

/// <summary>Shows temporary material effects on the renderers of one model: a rim light, an X-ray glow (not through walls), dissolving.</summary>
/// <remarks>
/// For objects with this component in their prefab; characters have the <see cref="CommonShaderView"/>. Changes copies of the materials, not
/// the shared ones.
/// </remarks>
[Exposed]
public class ShaderView : EntityView
{
    private const string _RIMEFFECT_ON = "_RIMEFFECT_ON", _BURNEFFECT_ON = "_BURNEFFECT_ON", _STONEEFFECT_ON = "_STONEEFFECT_ON", _XRAY_ON = "_XRAY_ON";
    private const float DISSOLVE_EDGE = 0.03f;

    private static readonly PropertyId rimValueKey = "_RimPower", rimColorKey = "_RimColor", dissolveParamKey = "_DissolveParam", playerposKey = "_PlayerPos";
    private static readonly PropertyId bloomMask = "_RendererTypeMaskBloom", noBloomMask = "_RendererTypeMaskNoBloom";

    private static bool isLODSettingInitialized;

    private readonly Dictionary<Renderer, (Material?[] Shared, Material?[] Own)> rendererMaterialsTable = [];
    private readonly MaterialBlock propertyBlock = new();
    private ShadowCasting shadowCastMode = ShadowCasting.Off;
    private bool isInHighLight, isInGlow, isInXRay, isInDissolve, isDissolvePlaying;
    private float highLightDuration, dissolveAmount, dissolveSpeed;
    private Transform? playerTrans;
    private float playerRadiusFactor = 1;

    /// <summary>Updates the dissolving edge of a material. Cached, because it is used in every frame of a dissolve.</summary>
    private Action<Material>? moveEdge;

    public override string[] messages => ["HIGHLIGHT_MODEL", "PLAY_GLOW_EFFECT", "STOP_GLOW_EFFECT"];

    private bool isModified => isInDissolve || isInHighLight || isInGlow || isInXRay;

    public virtual void InitShaderView(long entityId)
    {
        this.entityId = entityId;
        ClearShaderView();
        propertyBlock.Clear();
        InitLODQuality(resave: !isLODSettingInitialized);
        isLODSettingInitialized = true;
    }

    /// <summary>Ends all effects, restores the materials of all renderers, and unregisters them.</summary>
    public virtual void ClearShaderView()
    {
        isInHighLight = isInGlow = false;
        HideRim();
        EnableXRay(false);
        ResetDissolve();
        foreach (var known in rendererMaterialsTable.Values) Drop(known);
        rendererMaterialsTable.Clear();
    }

    public override void OnMessage(IMessage message)
    {
        if (message.body is not LuaTable body) return;
        message.handled = true;
        if (message.name == "HIGHLIGHT_MODEL") PlayHighLight(body.Get("strength", 0.5f), body.Get("duration", 0.1f), body.Get("color", Color.White));
        else if (message.name == "PLAY_GLOW_EFFECT") PlayGlow(body.Get("strength", 10f), body.Get("color", Color.White));
        else StopGlow();
    }

    protected override void OnFrame()
    {
        if (isInHighLight && (highLightDuration -= Time.DeltaTime) <= 0) ResetHightLight();
        if (playerTrans) ShaderGlobals.SetVector(playerposKey, new Vector4(playerTrans.Position, playerRadiusFactor));
        if (isDissolvePlaying) AdvanceDissolve(Time.DeltaTime);
    }

    protected override void OnDestroy()
    {
        ClearShaderView();
        base.OnDestroy();
    }

    // ---- Renderers -------------------------------------------------------------------------------------------

    public void RegisterRenderer(Renderer renderer)
    {
        if (!renderer || rendererMaterialsTable.ContainsKey(renderer)) return;
        var shared = renderer.SharedMaterials;
        rendererMaterialsTable[renderer] = (shared, Array.ConvertAll(shared, static material => material ? new Material(material) { Name = material.Name } : null));
        renderer.SetBlock(propertyBlock);
        renderer.ShadowCasting = shadowCastMode;
        if (isModified) UpdateMaterialState(true);
    }

    public void UnregisterRenderer(Renderer renderer)
    {
        if (!rendererMaterialsTable.Remove(renderer, out var known)) return;
        if (renderer) renderer.SharedMaterials = known.Shared;
        Drop(known);
    }

    /// <summary>Makes a renderer use its material copies permanently, not only during effects. They are destroyed with the renderer.</summary>
    public void MarkRendererMaterialsHandled(Renderer renderer)
    {
        if (!rendererMaterialsTable.TryGetValue(renderer, out var known) || known.Own == known.Shared) return;
        renderer.SharedMaterials = known.Own;
        var kept = renderer.Materials;
        rendererMaterialsTable[renderer] = (kept, kept);
        Drop(known);
    }

    private static void Drop((Material?[] Shared, Material?[] Own) known)
    {
        if (known.Own == known.Shared) return;
        foreach (var material in known.Own) DestroyNow(material);
    }

    /// <summary>Sets the shadow casting of renderers that are registered later.</summary>
    public void SetShadwCastingMode(ShadowCasting mode) => shadowCastMode = mode;

    public void SetRendererTypeMask(float typeMaskBloom, float typeMaskNoBloom)
    {
        propertyBlock.SetFloat(bloomMask, typeMaskBloom);
        propertyBlock.SetFloat(noBloomMask, typeMaskNoBloom);
        foreach (var renderer in rendererMaterialsTable.Keys) renderer.OrNull()?.SetBlock(propertyBlock);
    }

    public void GetRendererTypeMask(out float retRendererTypeMaskBloom, out float retRendererTypeMaskNoBloom) =>
        (retRendererTypeMaskBloom, retRendererTypeMaskNoBloom) = (propertyBlock.GetFloat(bloomMask), propertyBlock.GetFloat(noBloomMask));

    /// <summary>Selects the materials of the renderers: their own copies during an effect, otherwise the shared ones.</summary>
    /// <param name="forceUpdate">Whether to use the copies even when no effect is active.</param>
    public void UpdateMaterialState(bool forceUpdate)
    {
        foreach (var (renderer, (shared, own)) in rendererMaterialsTable)
            if (renderer) renderer.SharedMaterials = isModified || forceUpdate ? own : shared;
    }

    /// <summary>Applies a change to the material copies of all registered renderers.</summary>
    private void Change(Action<Material> change)
    {
        foreach (var (_, own) in rendererMaterialsTable.Values)
            foreach (var material in own)
                if (material) change(material);
    }

    // ---- Rim light -------------------------------------------------------------------------------------------

    /// <summary>Shows a rim light for a number of seconds. When it ends, that of <see cref="PlayGlow"/> ends too.</summary>
    /// <param name="strength">A factor for the colour.</param>
    public void PlayHighLight(float strength, float duration, Color color)
    {
        (isInHighLight, highLightDuration) = (true, duration);
        ShowRim(strength, color);
    }

    public void ResetHightLight()
    {
        isInHighLight = false;
        HideRim();
    }

    /// <summary>Shows a rim light until <see cref="StopGlow"/>, or until a <see cref="PlayHighLight"/> ends.</summary>
    /// <param name="strength">A factor for the colour.</param>
    public void PlayGlow(float strength, Color color)
    {
        isInGlow = true;
        ShowRim(strength, color);
    }

    public void StopGlow()
    {
        isInGlow = false;
        HideRim();
    }

    private void ShowRim(float strength, Color color)
    {
        Change(material =>
        {
            material.EnableKeyword(_RIMEFFECT_ON);
            material.SetFloat(rimValueKey, strength);
            material.SetColor(rimColorKey, color);
        });
        UpdateMaterialState(false);
    }

    private void HideRim()
    {
        Change(static material => material.DisableKeyword(_RIMEFFECT_ON));
        UpdateMaterialState(false);
    }

    // ---- Other shader properties -----------------------------------------------------------------------------

    public void EnableXRay(bool enable)
    {
        isInXRay = enable;
        Change(material => material.SetKeyword(_XRAY_ON, enable));
        UpdateMaterialState(false);
    }

    public void EnableKeyWord(string key, bool enable) => Show(material => material.SetKeyword(key, enable));

    public void SetFloat(string key, float value) => Set(key, material => material.SetFloat(key, value));

    public void SetInt(string key, int value) => Set(key, material => material.SetInt(key, value));

    public void SetVector(string key, Vector2 value) => SetVector(key, new Vector4(value, 0, 0));

    public void SetVector(string key, Vector3 value) => SetVector(key, new Vector4(value, 0));

    public void SetVector(string key, Vector4 value) => Set(key, material => material.SetVector(key, value));

    public void SetColor(string key, Color value) => Set(key, material => material.SetColor(key, value));

    private void Set(string key, Action<Material> change) => Show(material =>
    {
        if (material.HasProperty(key)) change(material);
    });

    private void Show(Action<Material> change)
    {
        Change(change);
        UpdateMaterialState(true);
    }

    // ---- Dissolving ------------------------------------------------------------------------------------------

    /// <summary>Shows the model dissolved or whole, without an animation.</summary>
    public void SetDissolveMode(DissolveMode mode, bool isOn)
    {
        (dissolveAmount, isDissolvePlaying) = (isOn ? 1 : dissolveAmount, false);
        ShowDissolve(mode, isOn);
    }

    /// <summary>Dissolves the model, which then stays dissolved.</summary>
    /// <param name="duration">In seconds.</param>
    /// <param name="revertPlay">Whether to restore the model instead.</param>
    public void PlayDissolve(DissolveMode mode, float duration, bool revertPlay)
    {
        isDissolvePlaying = MathF.Abs(duration) > 1e-5f;
        dissolveAmount = revertPlay == isDissolvePlaying ? 1 : 0;
        if (isDissolvePlaying) dissolveSpeed = (revertPlay ? -1 : 1) / MathF.Abs(duration);
        ShowDissolve(mode, true);
    }

    public void ResetDissolve()
    {
        isInDissolve = isDissolvePlaying = false;
        Change(static material =>
        {
            material.DisableKeyword(_BURNEFFECT_ON);
            material.DisableKeyword(_STONEEFFECT_ON);
        });
        UpdateMaterialState(false);
    }

    /// <summary>
    /// Returns the shader parameters of the dissolving edge. Each point of the model disappears at its own threshold, from 0 to 1. Points with a
    /// threshold from X to Y belong to the edge. Threshold * Z + W is 0 at X and -1 at Y.
    /// </summary>
    public Vector4 GetDissolveParam() => new(dissolveAmount, dissolveAmount + DISSOLVE_EDGE, -1 / DISSOLVE_EDGE, dissolveAmount / DISSOLVE_EDGE);

    private void ShowDissolve(DissolveMode mode, bool isOn)
    {
        isInDissolve = isOn;
        Change(material =>
        {
            material.SetKeyword(_BURNEFFECT_ON, isOn && mode == DissolveMode.BurnEffect);
            material.SetKeyword(_STONEEFFECT_ON, isOn && mode == DissolveMode.StoneEffect);
            material.SetVector(dissolveParamKey, GetDissolveParam());
        });
        UpdateMaterialState(false);
    }

    private void AdvanceDissolve(float seconds)
    {
        dissolveAmount += seconds * dissolveSpeed;
        Change(moveEdge ??= material => material.SetVector(dissolveParamKey, GetDissolveParam()));
        if (dissolveSpeed < 0 && dissolveAmount <= 0) ResetDissolve();
        else if (dissolveSpeed > 0 && dissolveAmount >= 1) isDissolvePlaying = false;
    }

    // ---- Global effects --------------------------------------------------------------------------------------

    /// <summary>Passes the player's position and 1 / radius to all shaders, in every frame.</summary>
    /// <param name="trans">Null to stop.</param>
    /// <param name="radius">The range of shader effects around the player, in metres.</param>
    public void SetPlayerTransform(Transform? trans, float radius) => (playerTrans, playerRadiusFactor) = (trans, 1 / (MathF.Abs(radius) + 0.001f));

    /// <summary>Enables or disables the darkening of the world, in shaders that test "_DARKWORLD_ON".</summary>
    public static void EnableGlobalDarkWorld(bool active) => ShaderGlobals.SetKeyword("_DARKWORLD_ON", active);

    /// <summary>Sets how dark the darkened world is.</summary>
    /// <param name="value">The fraction of the light that remains.</param>
    public static void ChangeGlobalDardWorldValue(float value) => ShaderGlobals.SetFloat("_DarkWorldScale", value);

    // ---- Distances for level of detail (LOD) and received shadows, from the player's settings ------------------

    public const string MATERIAL_LOD1_DISTANCE_KEY = "MATERIAL_LOD1_DISTANCE";
    public const string MATERIAL_LOD2_DISTANCE_KEY = "MATERIAL_LOD2_DISTANCE";
    public const string QUALITY_SHADOW_RECIVE_DISTANCE_KEY = "QUALITY_SHADOW_RECIVE_DISTANCE";
    public const float DEFAULT_MATERIAL_LOD1_DISTANCE = 15;
    public const float DEFAULT_MATERIAL_LOD2_DISTANCE = 40;
    public const float DEFAULT_MATERIAL_SHADOW_RECIVE_DISTANCE = 10;

    internal static float Lod1Distance => PrefsUtil.GetFloat(MATERIAL_LOD1_DISTANCE_KEY, DEFAULT_MATERIAL_LOD1_DISTANCE);

    internal static float Lod2Distance => PrefsUtil.GetFloat(MATERIAL_LOD2_DISTANCE_KEY, DEFAULT_MATERIAL_LOD2_DISTANCE);

    internal static float ShadowReciveDistance => PrefsUtil.GetFloat(QUALITY_SHADOW_RECIVE_DISTANCE_KEY, DEFAULT_MATERIAL_SHADOW_RECIVE_DISTANCE);

    /// <summary>Adds missing LOD and shadow distances to the player's settings, with their default values.</summary>
    /// <param name="resave">False to change nothing.</param>
    public static void InitLODQuality(bool resave)
    {
        if (!resave) return;
        PrefsUtil.SetFloat(MATERIAL_LOD1_DISTANCE_KEY, Lod1Distance);
        PrefsUtil.SetFloat(MATERIAL_LOD2_DISTANCE_KEY, Lod2Distance);
        PrefsUtil.SetFloat(QUALITY_SHADOW_RECIVE_DISTANCE_KEY, ShadowReciveDistance);
    }
}

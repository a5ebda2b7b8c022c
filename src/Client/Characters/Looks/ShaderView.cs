using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>How a model goes: in flames, or to dust as stone does.</summary>
public enum DissolveMode
{
    BurnEffect = 0,
    StoneEffect = 1,
}

/// <summary>Gives the renderers of one model looks of their own for a while: a glowing rim, fire, a shine through walls.</summary>
/// <remarks>
/// For things whose template carries it; figures have the <see cref="CommonShaderView"/>. Only copies of the materials are changed,
/// and renderers wear them only as long as there is something to see.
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

    /// <summary>Runs in every frame of a fire, so it is made once.</summary>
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

    /// <summary>Gives all renderers back as they came, and forgets them.</summary>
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

    /// <summary>Lets a renderer keep its copies, also when there is nothing to see on them. They are its own from now on, and die with it.</summary>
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

    /// <summary>Holds for renderers that come later.</summary>
    public void SetShadwCastingMode(ShadowCasting mode) => shadowCastMode = mode;

    public void SetRendererTypeMask(float typeMaskBloom, float typeMaskNoBloom)
    {
        propertyBlock.SetFloat(bloomMask, typeMaskBloom);
        propertyBlock.SetFloat(noBloomMask, typeMaskNoBloom);
        foreach (var renderer in rendererMaterialsTable.Keys) renderer.OrNull()?.SetBlock(propertyBlock);
    }

    public void GetRendererTypeMask(out float retRendererTypeMaskBloom, out float retRendererTypeMaskNoBloom) =>
        (retRendererTypeMaskBloom, retRendererTypeMaskNoBloom) = (propertyBlock.GetFloat(bloomMask), propertyBlock.GetFloat(noBloomMask));

    /// <param name="forceUpdate">Shows the copies, whether there is anything to see on them or not.</param>
    public void UpdateMaterialState(bool forceUpdate)
    {
        foreach (var (renderer, (shared, own)) in rendererMaterialsTable)
            if (renderer) renderer.SharedMaterials = isModified || forceUpdate ? own : shared;
    }

    /// <summary>Changes all copies.</summary>
    private void Change(Action<Material> change)
    {
        foreach (var (_, own) in rendererMaterialsTable.Values)
            foreach (var material in own)
                if (material) change(material);
    }

    // ---- A glowing rim ---------------------------------------------------------------------------------------

    /// <param name="duration">In seconds.</param>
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

    /// <summary>The same, until it is stopped.</summary>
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

    // ---- Any other look --------------------------------------------------------------------------------------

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

    // ---- Going to fire or dust -------------------------------------------------------------------------------

    /// <summary>Shows it gone, or whole.</summary>
    public void SetDissolveMode(DissolveMode mode, bool isOn)
    {
        (dissolveAmount, isDissolvePlaying) = (isOn ? 1 : dissolveAmount, false);
        ShowDissolve(mode, isOn);
    }

    /// <param name="revertPlay">It comes back.</param>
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

    /// <summary>Where the edge begins and ends, and what takes a place between them to a share from 1 to 0.</summary>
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

    // ---- The whole world -------------------------------------------------------------------------------------

    /// <summary>Tells all shaders where somebody is, who has room around him.</summary>
    public void SetPlayerTransform(Transform? trans, float radius) => (playerTrans, playerRadiusFactor) = (trans, 1 / (MathF.Abs(radius) + 0.001f));

    /// <summary>The whole world darkens, and figures stand out from it.</summary>
    public static void EnableGlobalDarkWorld(bool active) => ShaderGlobals.SetKeyword("_DARKWORLD_ON", active);

    /// <param name="value">How much light is left: 1 leaves all.</param>
    public static void ChangeGlobalDardWorldValue(float value) => ShaderGlobals.SetFloat("_DarkWorldScale", value);

    // ---- From how far away models become simpler and lose their shadows, as the player has it ------------------

    public const string MATERIAL_LOD1_DISTANCE_KEY = "MATERIAL_LOD1_DISTANCE";
    public const string MATERIAL_LOD2_DISTANCE_KEY = "MATERIAL_LOD2_DISTANCE";
    public const string QUALITY_SHADOW_RECIVE_DISTANCE_KEY = "QUALITY_SHADOW_RECIVE_DISTANCE";
    public const float DEFAULT_MATERIAL_LOD1_DISTANCE = 15;
    public const float DEFAULT_MATERIAL_LOD2_DISTANCE = 40;
    public const float DEFAULT_MATERIAL_SHADOW_RECIVE_DISTANCE = 10;

    internal static float Lod1Distance => PrefsUtil.GetFloat(MATERIAL_LOD1_DISTANCE_KEY, DEFAULT_MATERIAL_LOD1_DISTANCE);

    internal static float Lod2Distance => PrefsUtil.GetFloat(MATERIAL_LOD2_DISTANCE_KEY, DEFAULT_MATERIAL_LOD2_DISTANCE);

    internal static float ShadowReciveDistance => PrefsUtil.GetFloat(QUALITY_SHADOW_RECIVE_DISTANCE_KEY, DEFAULT_MATERIAL_SHADOW_RECIVE_DISTANCE);

    /// <summary>Stores the distances, so that defaults become the player's own.</summary>
    /// <param name="resave">False changes nothing.</param>
    public static void InitLODQuality(bool resave)
    {
        if (!resave) return;
        PrefsUtil.SetFloat(MATERIAL_LOD1_DISTANCE_KEY, Lod1Distance);
        PrefsUtil.SetFloat(MATERIAL_LOD2_DISTANCE_KEY, Lod2Distance);
        PrefsUtil.SetFloat(QUALITY_SHADOW_RECIVE_DISTANCE_KEY, ShadowReciveDistance);
    }
}

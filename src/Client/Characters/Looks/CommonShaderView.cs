using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Game;

/// <summary>
/// Highlights, dissolves and tints one character, or makes it transparent. Works on copies of the materials. Models that are only displayed, and
/// NPCs until they are defeated, share their materials and stay as they are.
/// </summary>
/// <remarks>Changes only the first material of each renderer. Additional ones, such as a shadow, stay as they are.</remarks>
public class CommonShaderView : EntityView
{
    private const string HighLight = "HIGH_LIGHT_ON";

    /// <summary>
    /// Render queues: of characters, of unused shared materials, and the last one of opaque materials. Characters are drawn after the terrain,
    /// and after characters that are visible through walls.
    /// </summary>
    private const int CharacterQueue = 2460, DefaultQueue = 2000, LastOpaqueQueue = 2900;

    /// <summary>How many registered renderers use each shared material.</summary>
    private static readonly Dictionary<Material, int> shared = [];

    private static readonly Vector4 red = new(1, 0.125f, 0, 1), blue = new(0.125f, 0.25f, 1, 1);
    private static bool cRed;

    private readonly Dictionary<Renderer, materialData> selfRendererDic = [];
    private readonly List<Renderer> renderers = [];
    private readonly MaterialBlock tintBlock = new();

    /// <summary>The shader properties of the current dissolve effect. The <see cref="RenderManager"/> updates the progress in them.</summary>
    private MaterialBlock? dissolveBlock;
    private highlightData? hldata;
    private bool isDissolved, isTinted;
    private VisibilityMode visibility;

    /// <summary>Whether the character is solid, transparent or visible through walls.</summary>
    private enum VisibilityMode
    {
        Solid,
        ThroughWalls,
        Transparent,
    }

    public override string[] messages => ["HIGHLIGHT_MODEL", "PLAY_GLOW_EFFECT", "STOP_GLOW_EFFECT", "SLOWDOWN_MODEL"];

    public long entityID => entityId;

    /// <summary>Whether renderers get their own material copies. False for models that are only displayed, and NPCs until they dissolve.</summary>
    public bool needRegisterRenderer { get; private set; }

    private static RenderManager Manager => Facade.GetManager<RenderManager>();

    private bool CanPlay => IsActiveAndEnabled && Transform.Parent && renderers.Count > 0;

    public void InitShaderView(long entityId, bool needRegister)
    {
        var known = selfRendererDic.Keys.ToArray();
        foreach (var renderer in known) RestoreMaterial(renderer);
        (this.entityId, needRegisterRenderer) = (entityId, needRegister);
        foreach (var renderer in known) RegisterRenderer(renderer);
    }

    public override void OnMessage(IMessage message)
    {
        if (message.body is not LuaTable body) return;
        message.handled = true;
        if (message.name == "HIGHLIGHT_MODEL") PlayHighLight(body.Get("duration", 0.1f));
        else if (message.name == "SLOWDOWN_MODEL") PlayUnusualState(body.Get("color", new Color(0.45f, 0.75f, 1)), body.Get("duration", 0.1f));
    }

    protected override void OnDestroy()
    {
        ClearShaderView();
        base.OnDestroy();
    }

    // ---- Renderers -------------------------------------------------------------------------------------------

    /// <summary>Restores the materials of all renderers, and unregisters them.</summary>
    public void ClearShaderView()
    {
        foreach (var renderer in selfRendererDic.Keys.ToArray()) UnregisterRenderer(renderer);
    }

    public void RegisterRenderer(Renderer renderer)
    {
        if (!renderer || selfRendererDic.ContainsKey(renderer) || CheckMoreMaterials(renderer) is not { } own) return;
        if (!needRegisterRenderer)
        {
            if (own.RenderQueue <= LastOpaqueQueue) own.RenderQueue = CharacterQueue;
            shared[own] = shared.GetValueOrDefault(own) + 1;
            selfRendererDic[renderer] = new materialData(own, own);
            return;
        }

        var copy = Manager.GetMaterial(own);
        selfRendererDic[renderer] = new materialData(own, copy);
        renderers.Add(renderer);
        Show(renderer, own, copy);
        ApplyMaterials(renderer);
    }

    /// <summary>Unregisters a renderer and restores its material. After the last renderer, dissolve and tint end.</summary>
    public void UnregisterRenderer(Renderer renderer)
    {
        if (!RestoreMaterial(renderer) || renderers.Count > 0) return;
        (isDissolved, isTinted) = (false, false);
        Manager.OrNull()?.StopTimedEffects(renderers);
    }

    /// <summary>Unregisters a renderer and restores its material. The character's dissolve and tint go on. False for an unknown renderer.</summary>
    internal bool RestoreMaterial(Renderer renderer)
    {
        if (!selfRendererDic.Remove(renderer, out var skin)) return false;
        renderers.Remove(renderer);
        if (renderer)
        {
            renderer.SharedMaterial = skin.oldMaterial;
            renderer.SetBlock(null);
        }

        if (skin.newMaterial != skin.oldMaterial) Manager.OrNull()?.ReleaseMaterial(skin.newMaterial);
        else ReleaseMaterial(skin.oldMaterial);
        return true;
    }

    /// <summary>Counts one renderer less for a shared material. After the last one, an opaque material gets the <see cref="DefaultQueue"/>.</summary>
    private static void ReleaseMaterial(Material material)
    {
        int left = shared.GetValueOrDefault(material) - 1;
        if (left > 0)
        {
            shared[material] = left;
            return;
        }

        shared.Remove(material);
        if (material && material.RenderQueue <= LastOpaqueQueue) material.RenderQueue = DefaultQueue;
    }

    /// <summary>Returns the material that effects may replace: the only one, or the first if it has a "_PBRTex"; otherwise null.</summary>
    private static Material? CheckMoreMaterials(Renderer renderer) =>
        renderer.SharedMaterial.OrNull() is { } first && (renderer.SharedMaterials.Length == 1 || first.HasProperty("_PBRTex")) ? first : null;

    /// <summary>Sets the material of a renderer for the current highlight, dissolve and tint.</summary>
    private void ApplyMaterials(Renderer renderer)
    {
        if (!renderer || !selfRendererDic.TryGetValue(renderer, out var skin)) return;
        skin.newMaterial.SetKeyword(HighLight, hldata is { playing: true });
        renderer.SharedMaterial = skin.newMaterial;
        renderer.SetBlock(isDissolved ? dissolveBlock : isTinted ? tintBlock : null);
        if (isDissolved) Manager.ChangeToDissolveMaterial(skin.oldMaterial, renderer);
        // The name of the copy is unique. Different models have materials of the same name.
        else if (isTinted) Manager.ChangeToSpecialStateMaterial(skin.newMaterial.Name, renderer);
    }

    private void ApplyAllMaterials()
    {
        foreach (var renderer in renderers) ApplyMaterials(renderer);
    }

    // ---- Temporary effects -----------------------------------------------------------------------------------

    /// <summary>Dissolves the character, which then stays invisible.</summary>
    /// <param name="duration">In seconds.</param>
    /// <param name="revert">Whether to restore the character instead.</param>
    public void PlayDissolve(float duration, bool revert)
    {
        if (!CanPlay) return;
        var data = new dissolveData(duration, revert, renderers, cRed ? red : blue)
        {
            over = () =>
            {
                isDissolved = !revert;
                if (!isDissolved) ApplyAllMaterials();
            },
        };
        (isDissolved, dissolveBlock) = (true, data.Block);
        ApplyAllMaterials();
        Manager.AddToDissolveList(data);
        cRed = !cRed;
    }

    public void PlayHighLight(float duration)
    {
        if (!CanPlay || hldata is { playing: true }) return;
        hldata = new highlightData(duration, renderers) { over = ApplyAllMaterials };
        Manager.AddToHighLightList(hldata);
        ApplyAllMaterials();
    }

    /// <summary>Tints the character for a number of seconds, unless it is tinted already.</summary>
    public void PlayUnusualState(Color color, float time)
    {
        if (!CanPlay || isTinted) return;
        isTinted = true;
        tintBlock.SetColor("_Color", color);
        ApplyAllMaterials();
        Manager.AddToUnusualStateList(new specialStateData(time, renderers)
        {
            over = () =>
            {
                isTinted = false;
                ApplyAllMaterials();
            },
        });
    }

    // ---- Transparency ----------------------------------------------------------------------------------------

    /// <summary>Makes the character visible through walls or, if disabled, opaque and hidden by walls.</summary>
    public void PlayXRay(bool enable) => Show(enable ? VisibilityMode.ThroughWalls : VisibilityMode.Solid);

    /// <summary>Makes the character transparent or, if disabled, opaque but visible through walls, which <see cref="PlayXRay"/> can end.</summary>
    public void PlayTransparent(bool enable) => Show(enable ? VisibilityMode.Transparent : VisibilityMode.ThroughWalls);

    private void Show(VisibilityMode seen)
    {
        visibility = seen;
        foreach (var renderer in renderers)
            if (renderer && selfRendererDic.TryGetValue(renderer, out var skin)) Show(renderer, skin.oldMaterial, skin.newMaterial);
    }

    private void Show(Renderer renderer, Material own, Material worn)
    {
        // Each mode changes properties that the next one doesn't set.
        (worn.Shader, worn.RenderQueue) = (own.Shader, own.RenderQueue <= LastOpaqueQueue ? CharacterQueue : own.RenderQueue);
        worn.SetTag("RenderType", own.GetTag("RenderType"));
        if (visibility != VisibilityMode.Solid) Manager.ChangeToTransparentShader(own, worn, renderer, enable: visibility == VisibilityMode.Transparent);
    }
}

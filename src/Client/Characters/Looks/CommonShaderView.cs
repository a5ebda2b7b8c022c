using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Game;

/// <summary>The looks of one figure: its renderers get materials of their own, which light up, burn away and turn to glass.</summary>
/// <remarks>This is about the first material of a renderer. What lies over it, such as a shadow, stays as it is.</remarks>
public class CommonShaderView : EntityView
{
    private const string HighLight = "HIGH_LIGHT_ON";

    /// <summary>Figures are drawn after the land that hides them, and their outlines through walls between the two.</summary>
    private const int FigureQueue = 2460, PlainQueue = 2000, LastSolidQueue = 2900;

    /// <summary>How many renderers of folk wear each of the materials that they share.</summary>
    private static readonly Dictionary<Material, int> shared = [];

    private static readonly Vector4 red = new(1, 0.125f, 0, 1), blue = new(0.125f, 0.25f, 1, 1);
    private static bool cRed;

    private readonly Dictionary<Renderer, materialData> selfRendererDic = [];
    private readonly List<Renderer> renderers = [];
    private readonly MaterialBlock tintBlock = new();

    /// <summary>How far the figure has dissolved. The timer of the dissolving changes it.</summary>
    private MaterialBlock? dissolveBlock;
    private highlightData? hldata;
    private bool isDissolved, isTinted;
    private VisibilityMode sight;

    /// <summary>How the figure is seen, with what it puts on later.</summary>
    private enum VisibilityMode
    {
        Solid,
        ThroughWalls,
        Transparent,
    }

    public override string[] messages => ["HIGHLIGHT_MODEL", "PLAY_GLOW_EFFECT", "STOP_GLOW_EFFECT", "SLOWDOWN_MODEL"];

    public long entityID => entityId;

    /// <summary>False for folk, who keep the materials that they share.</summary>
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

    /// <summary>Gives all renderers their own materials back and forgets them.</summary>
    public void ClearShaderView()
    {
        foreach (var renderer in selfRendererDic.Keys.ToArray()) UnregisterRenderer(renderer);
    }

    public void RegisterRenderer(Renderer renderer)
    {
        if (!renderer || selfRendererDic.ContainsKey(renderer) || CheckMoreMaterials(renderer) is not { } own) return;
        if (!needRegisterRenderer)
        {
            if (own.RenderQueue <= LastSolidQueue) own.RenderQueue = FigureQueue;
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

    /// <summary>Gives a renderer back as it came. Without any renderer, the figure is whole again: the next model begins so.</summary>
    public void UnregisterRenderer(Renderer renderer)
    {
        if (!RestoreMaterial(renderer) || renderers.Count > 0) return;
        (isDissolved, isTinted) = (false, false);
        Manager.OrNull()?.StopTimedLooks(renderers);
    }

    /// <summary>Gives a renderer back as it came, before it is registered again.</summary>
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

    /// <summary>Among the figures a material stays as long as one of the folk still wears it.</summary>
    private static void ReleaseMaterial(Material material)
    {
        int left = shared.GetValueOrDefault(material) - 1;
        if (left > 0)
        {
            shared[material] = left;
            return;
        }

        shared.Remove(material);
        if (material && material.RenderQueue <= LastSolidQueue) material.RenderQueue = PlainQueue;
    }

    /// <summary>The first material, if it is the one that shows the figure.</summary>
    private static Material? CheckMoreMaterials(Renderer renderer) =>
        renderer.SharedMaterial.OrNull() is { } first && (renderer.SharedMaterials.Length == 1 || first.HasProperty("_PBRTex")) ? first : null;

    /// <summary>Puts on a renderer what the figure wears now.</summary>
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

    // ---- Looks that last a while -----------------------------------------------------------------------------

    /// <summary>Burns the figure away, or back.</summary>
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

    /// <summary>Tints the figure for a while.</summary>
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

    // ---- Looks that stay -------------------------------------------------------------------------------------

    /// <summary>Lets the figure show through walls.</summary>
    public void PlayXRay(bool enable) => Show(enable ? VisibilityMode.ThroughWalls : VisibilityMode.Solid);

    /// <summary>Who is no longer transparent shows through walls.</summary>
    public void PlayTransparent(bool enable) => Show(enable ? VisibilityMode.Transparent : VisibilityMode.ThroughWalls);

    private void Show(VisibilityMode seen)
    {
        sight = seen;
        foreach (var renderer in renderers)
            if (renderer && selfRendererDic.TryGetValue(renderer, out var skin)) Show(renderer, skin.oldMaterial, skin.newMaterial);
    }

    private void Show(Renderer renderer, Material own, Material worn)
    {
        // Each way to be seen changes things that the next one doesn't set.
        (worn.Shader, worn.RenderQueue) = (own.Shader, own.RenderQueue <= LastSolidQueue ? FigureQueue : own.RenderQueue);
        worn.SetTag("RenderType", own.GetTag("RenderType"));
        if (sight != VisibilityMode.Solid) Manager.ChangeToTransparentShader(own, worn, renderer, enable: sight == VisibilityMode.Transparent);
    }
}

using System.Collections;
using System.Globalization;
using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Game;

namespace KX.Manager;

/// <summary>Replaces the materials of models, and advances timed material effects: dissolve, highlight and tint.</summary>
[Exposed]
public partial class RenderManager : View
{
    public const string SPECIAL_STATE_MAT = "Shader/Materials/SpecialStateMat.mat";
    public const string DISSOVLE_MAT = "Shader/Materials/DissolveMat.mat";

    private const int XRayQueue = 2454;

    private static readonly PropertyId dissolveID = "_DissolveCutout";
    private static readonly PropertyId dissolveColorID = "_DissolveColor";

    private readonly Dictionary<string, Queue<Material>> materialsDic = [];
    private readonly Dictionary<Shader, Shader> xRayShaderDic = [];
    private readonly Dictionary<Shader, Shader> transparentShaderDic = [];
    private readonly Dictionary<Material, Material> dissolveMaterialDic = [];
    private readonly Dictionary<string, Material> specialStateMaterialDic = [];
    private readonly List<dissolveData> dissolveList = [];
    private readonly List<highlightData> highLightList = [];
    private readonly List<specialStateData> specialStateList = [];
    private Material? dissolveTempMat;
    private Material? specialStateTempMat;
    private bool isInit;

    /// <summary>Starts to advance the timed material effects. Called when the resources are up to date; further calls do nothing.</summary>
    public void Init()
    {
        if (isInit) return;
        isInit = true;
        if (GameObject.ActiveInHierarchy) StartRoutine(DoLooping());
    }

    /// <summary>
    /// Clears the caches of dissolve and tint materials and the pool of material copies. The materials aren't destroyed, since models may still
    /// use them.
    /// </summary>
    [Exposed]
    public void Clear()
    {
        dissolveMaterialDic.Clear();
        specialStateMaterialDic.Clear();
        materialsDic.Clear();
    }

    // ---- Pool of material copies -----------------------------------------------------------------------------

    /// <summary>Rents a copy of a material from the pool, or creates one. Give it back with <see cref="ReleaseMaterial"/>.</summary>
    public Material GetMaterial(Material src)
    {
        string key = src.InstanceId.ToString(CultureInfo.InvariantCulture);
        if (materialsDic.TryGetValue(key, out var free))
        {
            while (free.TryDequeue(out var copy))
            {
                if (!copy) continue;
                copy.Shader = src.Shader;
                copy.CopyFrom(src);
                return copy;
            }
        }

        return new Material(src) { Name = key };
    }

    public void ReleaseMaterial(Material? material)
    {
        if (!material) return;
        if (!materialsDic.TryGetValue(material!.Name, out var free)) materialsDic[material.Name] = free = new Queue<Material>();
        free.Enqueue(material);
    }

    // ---- Timed effects ---------------------------------------------------------------------------------------

    /// <summary>Starts a dissolve effect. It replaces a running one on the same list of renderers.</summary>
    public void AddToDissolveList(dissolveData data)
    {
        dissolveList.RemoveAll(running => ReferenceEquals(running.renderers, data.renderers));
        dissolveList.Add(data);
        ShowDissolve(data);
    }

    public void AddToHighLightList(highlightData data)
    {
        (data.playing, data.percent) = (true, 0);
        if (!highLightList.Contains(data)) highLightList.Add(data);
    }

    internal bool CheckHighLightPlaying(highlightData data) => highLightList.Contains(data);

    /// <summary>Starts the timer of a tint, unless the same list of renderers is tinted already.</summary>
    public void AddToUnusualStateList(specialStateData data)
    {
        if (!CheckUnusualPlaying(data)) specialStateList.Add(data);
    }

    public bool CheckUnusualPlaying(specialStateData data)
    {
        foreach (var running in specialStateList)
            if (ReferenceEquals(running.renderers, data.renderers)) return true;
        return false;
    }

    /// <summary>Ends the dissolve effect and the tint of a removed model, without calling their callbacks.</summary>
    /// <param name="renderers">The list with which the effects were started.</param>
    internal void StopTimedEffects(List<Renderer> renderers)
    {
        dissolveList.RemoveAll(running => ReferenceEquals(running.renderers, renderers));
        specialStateList.RemoveAll(running => ReferenceEquals(running.renderers, renderers));
    }

    private IEnumerator DoLooping()
    {
        while (true)
        {
            Advance(Time.DeltaTime);
            yield return null;
        }
    }

    internal void Advance(float seconds)
    {
        // The callback of an effect that ends may remove others.
        for (int i = dissolveList.Count - 1; i >= 0; i--)
            if (i < dissolveList.Count) AdvanceDissolve(i, seconds);
        for (int i = highLightList.Count - 1; i >= 0; i--)
            if (i < highLightList.Count) AdvanceHighlight(i, seconds);
        for (int i = specialStateList.Count - 1; i >= 0; i--)
            if (i < specialStateList.Count) AdvanceTint(i, seconds);
    }

    private void AdvanceDissolve(int index, float seconds)
    {
        var data = dissolveList[index];
        if (data.percent >= data.duration)
        {
            dissolveList.RemoveAt(index);
            data.over?.Invoke();
            return;
        }

        data.percent += seconds;
        dissolveList[index] = data;
        ShowDissolve(data);
    }

    private void ShowDissolve(in dissolveData data)
    {
        float progress = data.percent < data.duration ? data.percent / data.duration : 1;
        data.Block.SetFloat(dissolveID, data.revert ? 1 - progress : progress);
        data.Block.SetColor(dissolveColorID, (Color)data.dissolveColor);
        foreach (var renderer in data.renderers)
            if (renderer) renderer.SetBlock(data.Block);
    }

    private void AdvanceHighlight(int index, float seconds)
    {
        var data = highLightList[index];
        if (data.percent < data.duration)
        {
            data.percent += seconds;
            return;
        }

        data.playing = false;
        highLightList.RemoveAt(index);
        data.over?.Invoke();
    }

    private void AdvanceTint(int index, float seconds)
    {
        var data = specialStateList[index];
        if (data.percent < data.duration)
        {
            data.percent += seconds;
            specialStateList[index] = data;
            return;
        }

        specialStateList.RemoveAt(index);
        data.over?.Invoke();
    }

    // ---- Materials during an effect --------------------------------------------------------------------------

    public void ChangeToDissolveMaterial(Material material, Renderer renderer)
    {
        if (!dissolveMaterialDic.TryGetValue(material, out var dissolve) || !dissolve)
        {
            if (!Load(ref dissolveTempMat, DISSOVLE_MAT)) return;
            dissolveMaterialDic[material] = dissolve = CreateDissolve(material, dissolveTempMat!);
        }

        renderer.SharedMaterial = dissolve;
    }

    public void ChangeToSpecialStateMaterial(string key, Renderer renderer)
    {
        if (!specialStateMaterialDic.TryGetValue(key, out var special) || !special)
        {
            if (!Load(ref specialStateTempMat, SPECIAL_STATE_MAT)) return;
            specialStateMaterialDic[key] = special = new Material(specialStateTempMat!) { MainTexture = renderer.SharedMaterial.OrNull()?.MainTexture };
        }

        renderer.SharedMaterial = special;
    }

    /// <summary>
    /// Makes a character visible through walls: gives its material the X-ray variant of the shader. Does nothing if there is no such variant.
    /// </summary>
    /// <param name="material">The original material, which determines the shader.</param>
    /// <param name="newmaterial">The material to change; null for the renderer's shared material.</param>
    public void ChangeToXRayShader(Material material, Material? newmaterial, Renderer renderer)
    {
        if (FindVariant(material, "_XRay", xRayShaderDic) is not { } shader || (newmaterial.OrNull() ?? renderer.SharedMaterial.OrNull()) is not { } target) return;
        target.Shader = shader;
        target.SetTag("RenderType", "");
        target.RenderQueue = XRayQueue;
    }

    public void ChangeToTransparentShader(Material material, Material? newmaterial, Renderer renderer, bool enable)
    {
        if (!enable)
        {
            ChangeToXRayShader(material, newmaterial, renderer);
            return;
        }

        if (FindVariant(material, "_Transparent", transparentShaderDic) is not { } shader || (newmaterial.OrNull() ?? renderer.SharedMaterial.OrNull()) is not { } target) return;
        target.Shader = shader;
        target.SetTag("RenderType", "Transparent");
    }

    private static Material CreateDissolve(Material source, Material template)
    {
        var made = new Material(template);
        made.CopyFrom(source);
        made.SetTag("RenderType", "BloomDissolve");
        made.MainTexture = source.MainTexture;
        if (source.Shader.Name.Contains("PBR", StringComparison.Ordinal))
        {
            made.SetTexture("_NormalTex", source.GetTexture("_NormalTex"));
            made.SetTexture("_PBRTex", source.GetTexture("_PBRTex"));
        }

        made.SetTexture("_DissolveTexture", template.GetTexture("_DissolveTexture"));
        made.SetFloat("_DissolveLength", template.GetFloat("_DissolveLength"));
        made.IsInstanced = true;
        return made;
    }

    private static Shader? FindVariant(Material material, string ending, Dictionary<Shader, Shader> known)
    {
        if (known.TryGetValue(material.Shader, out var variant) && variant) return variant;
        variant = Shader.Find(material.Shader.Name + ending);
        if (variant) known[material.Shader] = variant!;
        return variant;
    }

    private static bool Load(ref Material? template, string path)
    {
        if (!template) template = Facade.GetManager<ResourcesManager>().LoadAsset(path).asset as Material;
        return template;
    }
}

/*
 * Changes a renderer in place, in a fixed order: base materials first, then the ground shadow,
 * then the interface look. Apply drives the private steps, which find assets by paths built from
 * the model id and a suffix. A missing asset is never fatal: numbered materials log an error,
 * while simplified and shadow materials are skipped silently.
 */
using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Game;

/// <summary>Sets the materials that the description of a model in one piece requests.</summary>
internal static class ModelMaterials
{
    private const int FirstPainted = 30000, LastPainted = 39999;

    public static void Apply(ModelDescription model, Renderer renderer, bool isOnly)
    {
        // Only a sole renderer takes the numbered list, since that replaces its whole material
        // array. With several renderers, each keeps its own materials, or their "_low" variants
        // under limitShader.
        bool isPainted = model.modelId is >= FirstPainted and <= LastPainted;
        if (isPainted && isOnly) renderer.SharedMaterials = [.. (model.material ?? [1]).Select(number => LoadNumbered(model, number))];
        else if (isPainted && model.limitShader) Simplify(renderer, model.modelId);
        // Must follow the assignment above, which would drop an added shadow.
        if (isPainted || model.isNpc) SetShadow(renderer, model);
        if (model.isUI) PaintForInterface(model, renderer);
    }

    private static void PaintForInterface(ModelDescription model, Renderer renderer)
    {
        renderer.SortingOrder = model.sortingOrder;
        if (renderer.GetComponent<MeshRenderInfo>() is { meshType: MeshRType.EquipEffect })
            RenderManager.SetShaderComparisonAlways(renderer, model.scrollLayer == 0);
        else
            Facade.GetManager<RenderManager>().ChangeIntensifyMaterial(
                renderer, model.physiqueId, model.modelId, model.key, model.intensifyLv, model.quality, model.isEquip, model.scrollLayer, model.addCount, model.isSpecial, null, true);
    }

    /// <summary>
    /// Model 30012 with number 2 and limitShader gives "30012_Mat_2_low.mat". A failed load returns
    /// null, which stays as an entry in the array.
    /// </summary>
    private static Material? LoadNumbered(ModelDescription model, int number)
    {
        var material = Load($"Character/{model.modelId}/materials/{model.modelId}_Mat_{number}{(model.limitShader ? "_low" : "")}.mat");
        if (!material) GameLog.LogError("---材质加载失败---------");
        return material;
    }

    private static void Simplify(Renderer renderer, int modelId)
    {
        // "body (Instance)" becomes "body", so "body_low" is looked up. Names already containing
        // "_low" stop here, so the suffix isn't added twice.
        if (renderer.SharedMaterial.OrNull()?.Name.Replace(" (Instance)", "") is not { } name || name.Contains("_low", StringComparison.Ordinal)) return;
        if (Load($"Character/{modelId}/materials/{name}_low.mat") is { } simple) renderer.SharedMaterial = simple;
    }

    private static void SetShadow(Renderer renderer, ModelDescription model)
    {
        // Removing both variants first prevents duplicates on a repeated call, and clears the
        // shadow when it is no longer wanted.
        foreach (string name in (ReadOnlySpan<string>)["Def_Shadow", "Def_Shadow2"]) renderer.RemoveMaterialByName(name);
        if (model is { hasShadow: true, isUI: false } && LoadShadow(model.isSceneHaveHigh) is { } shadow) renderer.AddMaterial(shadow);
    }

    /// <summary>Loads the material that draws a character's flat shadow on the ground; null when it is missing.</summary>
    /// <param name="isSceneHaveHigh">Whether to load "Def_Shadow2" instead of "Def_Shadow".</param>
    public static Material? LoadShadow(bool isSceneHaveHigh) => Load($"Shader/Materials/Def_Shadow{(isSceneHaveHigh ? "2" : "")}.mat");

    private static Material? Load(string path)
    {
        // An asset of another type also gives null.
        var resources = Facade.GetManager<ResourcesManager>();
        return resources.HasAsset(path) ? resources.LoadAsset(path).asset as Material : null;
    }
}

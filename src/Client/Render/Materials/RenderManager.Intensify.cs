using System.Globalization;
using Engine.Graphics;
using Engine.Rendering;
using KX.Core;

namespace KX.Manager;

/// <summary>Replaces the materials of models. In this file: those of equipment, by its enhancement level.</summary>
public partial class RenderManager
{
    private const int Excellent = 2;

    private readonly Dictionary<string, int> modelId2MatCount = [];
    private readonly Dictionary<string, List<string>> modelId2MatNames = [];
    private Material?[] materials = [];

    /// <summary>Gives a part of a model the materials for its enhancement level, and sets whether a scroll view clips it.</summary>
    /// <param name="physiqueId">The character type for which a part of the body is made; 0 for a weapon.</param>
    /// <param name="key">The part of the body, such as "arm"; empty for a weapon.</param>
    /// <param name="intensifyLv">The enhancement level. Below 0 nothing changes.</param>
    /// <param name="quality">2 for excellent equipment, which has additional materials.</param>
    /// <param name="isEquip">Whether the part has materials for its level. Otherwise only the clipping changes.</param>
    /// <param name="scrollLayer">1 or 2 for a model inside a scroll view, which clips it at its edge; 0 for none.</param>
    /// <param name="addCount">The number of additional material layers of a body, such as a shine over it.</param>
    /// <param name="isSpecial">Whether to use the special variant of the enhancement materials.</param>
    /// <param name="otherMaterials">Materials to add to those of a part of the body.</param>
    /// <param name="isUI">Whether the model is shown in the interface.</param>
    public void ChangeIntensifyMaterial(Renderer? renderer, int physiqueId, int modelId, string key, int intensifyLv, int quality,
        bool isEquip, int scrollLayer, int addCount, bool isSpecial, Material?[]? otherMaterials, bool isUI)
    {
        if (!renderer || !renderer!.SharedMaterial || intensifyLv < 0) return;
        if (isEquip)
        {
            materials = renderer.SharedMaterials;
            int baseCount = GetMatrialCount(physiqueId, modelId, key, isUI);
            var names = GetMatrialName(physiqueId, modelId, key, isUI);
            var enhanced = physiqueId != 0
                ? LoadBodyMaterials(names, physiqueId, modelId, $"Character/{physiqueId}/{modelId}/materials", intensifyLv, quality, baseCount, addCount, isSpecial, otherMaterials)
                : LoadWeaponMaterials(names, $"Item/{modelId}/materials", baseCount, intensifyLv, quality, isSpecial);

            // A part without a material for this level keeps its current one.
            for (int i = 0; i < enhanced.Length && i < materials.Length; i++) enhanced[i] = enhanced[i].OrNull() ?? materials[i];
            renderer.SharedMaterials = enhanced;
        }

        // Only models that are clipped, or were, need materials of their own.
        if (scrollLayer is 1 or 2 || renderer.SharedMaterial.OrNull()?.GetFloat("_Stencil") > 0) ChangeEquipShader(renderer.Materials, scrollLayer);
    }

    public static void ChangeEquipShader(Material?[] materials, int scrollLayer)
    {
        var (stencil, comparison, mask) = scrollLayer switch
        {
            1 => (8, Comparison.Equal, 8),
            2 => (6, Comparison.Equal, 6),
            _ => (0, Comparison.Always, 255),
        };
        foreach (var material in materials)
        {
            if (!material) continue;
            material!.SetFloat("_Stencil", stencil);
            material.SetFloat("_StencilComp", (float)comparison);
            material.SetFloat("_StencilReadMask", mask);
        }
    }

    public static void SetShaderComparisonAlways(Renderer renderer, bool flag)
    {
        foreach (var material in renderer.SharedMaterials) material.OrNull()?.SetFloat("_StencilComp", flag ? 8 : 2);
    }

    /// <summary>
    /// Returns the number of materials that a part of a model had before its first enhancement. The first call for a part counts those of the
    /// renderer that <see cref="ChangeIntensifyMaterial"/> is changing.
    /// </summary>
    /// <param name="key">The part of the body, such as "arm"; empty for a weapon.</param>
    public int GetMatrialCount(int physiqueId, int modelId, string key, bool isUI)
    {
        string model = ModelKey(physiqueId, modelId, key, isUI);
        if (!modelId2MatCount.TryGetValue(model, out int count)) modelId2MatCount[model] = count = materials.Length;
        return count;
    }

    public List<string> GetMatrialName(int physiqueId, int modelId, string key, bool isUI)
    {
        string model = ModelKey(physiqueId, modelId, key, isUI);
        if (!modelId2MatNames.TryGetValue(model, out var names))
            modelId2MatNames[model] = names = [.. materials.Select(static material => material.OrNull()?.Name ?? "")];
        return names;
    }

    /// <summary>Returns the name of a body part in file names: "hand" for "arm", "trunk" for "body", otherwise the key itself.</summary>
    public static string getResModelKey(string key) => key switch { "arm" => "hand", "body" => "trunk", _ => key };

    // ---- Loading ---------------------------------------------------------------------------------------------

    private static Material?[] LoadWeaponMaterials(List<string> names, string basePath, int baseCount, int intensifyLv, int quality, bool isSpecial)
    {
        bool isDoubled = quality == Excellent && !isSpecial;
        var loaded = new Material?[isDoubled ? baseCount * 2 : baseCount];
        for (int i = 0; i < baseCount; i++)
        {
            int end = names[i].LastIndexOf('_');
            string baseName = end >= 0 ? names[i][..end] : names[i].Replace(" (Instance)", "");
            if (isSpecial) baseName += "_zy";
            loaded[i] = LoadOrUnenhanced(basePath, baseName, intensifyLv);
            if (isDoubled) loaded[baseCount + i] = LoadMaterial(basePath, baseName, intensifyLv, isLoadExcellentMaterial: true);
        }

        return loaded;
    }

    private static Material?[] LoadBodyMaterials(List<string> names, int physiqueId, int modelId, string basePath, int intensifyLv,
        int quality, int baseCount, int addCount, bool isSpecial, Material?[]? otherMaterials)
    {
        int slots = isSpecial ? baseCount : baseCount + addCount + (quality == Excellent ? 1 : 0);
        var loaded = new Material?[slots + (otherMaterials?.Length ?? 0)];
        string body = $"{physiqueId}_{modelId}";
        bool isPlain = intensifyLv == 0 || isSpecial;
        for (int i = 0; i < baseCount; i++)
            loaded[i] = LoadOrUnenhanced(basePath, isSpecial && quality == Excellent ? names[i] + "_zy" : names[i], isPlain ? intensifyLv : 0);
        for (int j = 0; j < addCount && !isPlain; j++)
            loaded[baseCount + j] = LoadOrUnenhanced(basePath, j == 0 ? body : $"{body}_{j}", intensifyLv);
        if (quality == Excellent && !isSpecial)
            loaded[isPlain ? baseCount : baseCount + addCount] = LoadMaterial(basePath, body, intensifyLv, isLoadExcellentMaterial: true);
        otherMaterials?.CopyTo(loaded, slots);
        return loaded;
    }

    private static Material? LoadOrUnenhanced(string basePath, string baseName, int level) =>
        LoadMaterial(basePath, baseName, level, false).OrNull() ?? LoadMaterial(basePath, baseName, 0, false);

    private static Material? LoadMaterial(string basePath, string baseName, int level, bool isLoadExcellentMaterial)
    {
        string name = isLoadExcellentMaterial ? $"{baseName}_zy" : $"{baseName}_{level}";
        var resources = Facade.GetManager<ResourcesManager>();
        if (!resources.HasAsset($"{basePath}/{name}.mat")) return null;
        var material = resources.LoadAsset($"{basePath}/{name}.mat").asset as Material;
        if (material && !isLoadExcellentMaterial) material!.Name = name;
        return material;
    }

    private static string ModelKey(int physiqueId, int modelId, string key, bool isUI)
    {
        int number = ((physiqueId * 10000) + (modelId * 10)) | (isUI ? 1 : 0);
        return number.ToString(CultureInfo.InvariantCulture) + getResModelKey(key);
    }
}

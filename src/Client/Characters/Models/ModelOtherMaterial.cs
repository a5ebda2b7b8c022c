using Engine.Graphics;
using Framework;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Game;

/// <summary>
/// The list of additional materials for a model, such as an outline or a coat of ice. It loads and releases them; the owner applies them to
/// renderers. Materials with the same file name count as the same.
/// </summary>
public sealed class ModelOtherMaterial : IDisposable
{
    private readonly OrderedDictionary<string, BaseRequest> otherMats = [];

    public IEnumerable<Material> Materials => otherMats.Values.Select(static request => (Material)request.asset!);

    /// <summary>Loads a material, adds it to the list and returns it; null when the list has it already, or when it can't be loaded.</summary>
    /// <param name="matResPath">The asset path without ".mat".</param>
    public Material? AddOtherMat(string matResPath)
    {
        if (otherMats.ContainsKey(KeyOf(matResPath))) return null;
        var request = Facade.GetManager<ResourcesManager>().LoadAsset($"{matResPath}.mat");
        if (request.asset is not Material material)
        {
            request.Dispose();
            GameLog.LogError(nameof(ModelOtherMaterial), $"Material {matResPath}.mat not found!");
            return null;
        }

        otherMats.Add(KeyOf(matResPath), request);
        return material;
    }

    /// <summary>Removes a material from the list, and returns it; null when the list doesn't have it.</summary>
    public Material? RemoveOtherMat(string matResPath)
    {
        if (!otherMats.Remove(KeyOf(matResPath), out var request)) return null;
        var material = (Material?)request.asset;
        request.Dispose();
        return material;
    }

    public void Dispose()
    {
        foreach (var request in otherMats.Values) request.Dispose();
        otherMats.Clear();
    }

    private static string KeyOf(string matResPath) => matResPath[(matResPath.LastIndexOf('/') + 1)..];
}

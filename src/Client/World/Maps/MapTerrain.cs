using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX;

/// <summary>The terrain mesh that follows the camera over a map. Shaders displace it by the height map.</summary>
internal sealed class MapTerrain
{
    private readonly GameObject mapTerrain;

    public MapTerrain(GameObject template, Transform parent, MapCfgData map, string sceneName)
    {
        mapTerrain = GameObject.Instantiate(template, parent);
        if (mapTerrain.GetComponentInChildren<MeshRenderer>(includeInactive: true) is { } renderer)
        {
            if (map.materials.Count > 0) renderer.SharedMaterials = [.. map.materials];
            else if (LoadMaterial(sceneName) is { } own) renderer.SharedMaterial = own;
        }

        var terrainAutoBuild = mapTerrain.GetOrAddComponent<TerrainAutoBuild>();
        (terrainAutoBuild.heightMap, terrainAutoBuild.heightParams) = (map.heightMap, map.heightParams);
        terrainAutoBuild.ApplyHeight();
    }

    /// <summary>Centres the mesh on a position, rounded to whole metres: otherwise the vertices would slide over the ground.</summary>
    public void MoveTo(Vector3 place)
    {
        if (mapTerrain) mapTerrain.Transform.Position = new Vector3(MathF.Round(place.X), 0, MathF.Round(place.Z));
    }

    public void Destroy() => EngineObject.Destroy(mapTerrain);

    private Material? LoadMaterial(string sceneName)
    {
        var request = Facade.GetManager<ResourcesManager>().LoadAsset($"Art/NewSceneRes/{sceneName}/Materials/{sceneName}_terrain.mat");
        DisposeOnDestroy.Add(mapTerrain, request);
        return request.res as Material;
    }
}

using Engine.Graphics;
using Engine.Rendering;

namespace DynamicScene;

/// <summary>A flat terrain mesh that follows the hero in steps. Its shader displaces it by the height map.</summary>
public sealed class DynamicTerrainController : DataAsset
{
    private static readonly PropertyId heightMapId = "Terrain_HeightMap";
    private static readonly PropertyId ambientId = "_Terrain_AmbientTex";
    private static readonly PropertyId offsetId = "Terrain_HeightOffset";
    private static readonly PropertyId ambientStrengthId = "_GlobalAmbientIntensity";
    private static readonly PropertyId placementsId = "_MainTex_STs";

    /// <summary>The size of the mesh in metres, with one vertex per metre. Has to be the same as <see cref="blockHeight"/>.</summary>
    public int blockWidth = 48;
    public int blockHeight = 48;

    /// <summary>The size, along x, of the area around the hero that the mesh has to cover, in metres.</summary>
    public int viewWidth = 32;

    /// <summary>The size, along z, of the area around the hero that the mesh has to cover, in metres.</summary>
    public int viewHight = 32;

    private GameObject? terrain;
    private Mesh? mesh;
    private Rect? triggerRect;

    /// <summary>Replaces the terrain mesh by that of another map, or removes it if the data is null.</summary>
    /// <param name="owner">The parent of the terrain mesh.</param>
    public void Init(TerrainData? data, Transform owner)
    {
        Dispose();
        var heights = data.OrNull()?.heightMapData.OrNull();
        ShaderGlobals.SetTexture(heightMapId, heights?.heightMap);
        ShaderGlobals.SetTexture(ambientId, data.OrNull()?.lightMap);
        ShaderGlobals.SetFloat(offsetId, heights?.heightOffset ?? 0);
        if (!data) return;

        ShaderGlobals.SetFloat(ambientStrengthId, 1);
        data!.mat.OrNull()?.SetVectors(placementsId, data.mainTex_STs);
        terrain = new GameObject("DynamicTerrain");
        terrain.Transform.SetParent(owner);
        terrain.Transform.Position = new Vector3(0, heights?.heightOffset ?? 0, 0);
        terrain.Transform.LocalScale = new Vector3(1, heights?.heightScale ?? 1, 1);
        var renderer = terrain.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial, renderer.ShadowCasting) = (mesh = CreateMesh(blockWidth, blockHeight), data.mat, ShadowCasting.Off);
    }

    /// <summary>Centres the mesh on the hero when it no longer covers the whole area around the hero.</summary>
    /// <param name="place">The hero's position.</param>
    public void Detect(Vector3 place)
    {
        if (!terrain || (triggerRect is { } near && place.X >= near.X && place.X <= near.XMax && place.Z >= near.Y && place.Z <= near.YMax)) return;
        var (width, height) = (blockWidth - viewWidth, blockHeight - viewHight);
        triggerRect = new Rect(place.X - (width / 2f), place.Z - (height / 2f), width, height);
        // On whole metres, or its vertices would slide over the ground.
        terrain!.Transform.Position = new Vector3((int)place.X - (blockWidth / 2), terrain.Transform.Position.Y, (int)place.Z - (blockHeight / 2));
    }

    public void Dispose()
    {
        Destroy(terrain);
        DestroyNow(mesh);
        (terrain, triggerRect) = (null, null);
    }

    private static Mesh CreateMesh(int width, int height)
    {
        var corners = new Vector3[(width + 1) * (height + 1)];
        for (int i = 0; i < corners.Length; i++) corners[i] = new Vector3(i / (width + 1), 0, i % (width + 1));
        var triangles = new List<int>(width * height * 6);
        for (int row = 0; row < height; row++)
        {
            for (int column = 0; column < width; column++)
            {
                int a = ((width + 1) * row) + column, b = a + width + 2;
                triangles.AddRange([a, b, b - 1, a, a + 1, b]);
            }
        }

        var mesh = new Mesh { Name = "DynamicTerrain", Vertices = corners };
        mesh.SetTriangles([.. triangles]);

        // Includes all heights that the shader can displace it to.
        mesh.Bounds = new Bounds(Vector3.Zero, new Vector3(height, 1, width));
        return mesh;
    }
}

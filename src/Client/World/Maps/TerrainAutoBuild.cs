using Engine.Graphics;
using Engine.Rendering;

/// <summary>Passes the height map to the terrain's shaders, which displace the mesh by it.</summary>
public sealed class TerrainAutoBuild : Behaviour
{
    private static readonly PropertyId heightMapId = "_heightMap";
    private static readonly PropertyId heightMinMaxId = "_heightMinMax";
    private static readonly PropertyId heightMapOnId = "_HEIGHT_MAP_ON";

    public Texture2D? heightMap;

    /// <summary>The ground heights that black (x) and white (y) stand for in the height map, in metres.</summary>
    public Vector4 heightParams = new(0, 4.1f, 0, 0);

    [Runtime] public Material? mat;

    public void ApplyHeight()
    {
        ShaderGlobals.SetTexture(heightMapId, heightMap);
        ShaderGlobals.SetVector(heightMinMaxId, heightParams);
    }

    protected override void OnFirstFrame()
    {
        ApplyHeight();
        mat = GetComponent<MeshRenderer>().OrNull()?.SharedMaterial;
        if (mat) mat.SetFloat(heightMapOnId, 1);
    }
}

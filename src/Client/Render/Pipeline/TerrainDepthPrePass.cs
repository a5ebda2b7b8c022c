using Engine.Graphics;
using Engine.Rendering;
using KX.Const;

namespace CustomPipeline;

/// <summary>
/// Depth prepass for the terrain: after <see cref="Init"/>, draws it for the main camera with an additional material, which should write only the
/// depth.
/// </summary>
public class TerrainDepthPrePass : Behaviour
{
    public Material? depthPrepass;
    public MeshRenderer[] terrains = [];

    private Mesh?[] meshs = [];
    private Matrix4x4[] mats = [];

    /// <summary>Stores the meshes and positions of <see cref="terrains"/>. Later movements are ignored.</summary>
    public void Init()
    {
        meshs = Array.ConvertAll(terrains, static terrain => terrain.Mesh);
        mats = Array.ConvertAll(terrains, static terrain => terrain.Transform.WorldMatrix);
    }

    protected override void OnFrame()
    {
        if (!depthPrepass || Camera.Main.OrNull() is not { } camera) return;
        for (int i = 0; i < mats.Length; i++)
            if (meshs[i].OrNull() is { } mesh) FrameDraws.DrawMesh(mesh, mats[i], depthPrepass!, LayerDefine.LAYER_GROUND, camera);
    }

    protected override void OnDestroy()
    {
        (depthPrepass, terrains, meshs, mats) = (null, [], [], []);
    }
}

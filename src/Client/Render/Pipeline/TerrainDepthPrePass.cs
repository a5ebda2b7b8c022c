using Engine.Graphics;
using Engine.Rendering;
using KX.Const;

namespace CustomPipeline;

/// <summary>Draws the ground's depth before anything else, for the main camera.</summary>
public class TerrainDepthPrePass : Behaviour
{
    public Material? depthPrepass;
    public MeshRenderer[] terrains = [];

    private Mesh?[] meshs = [];
    private Matrix4x4[] mats = [];
    private int count;
    private int layer;

    /// <summary>Takes up where the ground lies. What moves afterwards is not noticed.</summary>
    public void Init()
    {
        count = terrains.Length;
        meshs = Array.ConvertAll(terrains, static terrain => terrain.Mesh);
        mats = Array.ConvertAll(terrains, static terrain => terrain.Transform.WorldMatrix);
    }

    protected override void OnFirstFrame() => layer = LayerDefine.LAYER_GROUND;

    protected override void OnFrame()
    {
        if (!depthPrepass || !Camera.Main) return;
        for (int i = 0; i < count; i++)
            if (meshs[i].OrNull() is { } mesh) FrameDraws.DrawMesh(mesh, mats[i], depthPrepass!, layer, Camera.Main);
    }

    protected override void OnDestroy()
    {
        (depthPrepass, terrains, meshs, mats, count) = (null, [], [], [], 0);
    }
}

/// <summary>The passes of the shader behind the effects of the screen.</summary>
public static class GIEPass
{
    public const int BloomCull = 0;
    public const int BloomBlur = 1;
    public const int BloomBlend = 2;
    public const int HeightFog = 3;
    public const int RadialBlur = 4;
    public const int RadialBlurLerp = 5;
    public const int BilateralBlur = 6;
    public const int FinalBlit = 7;
}

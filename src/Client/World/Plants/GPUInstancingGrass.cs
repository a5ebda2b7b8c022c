using CustomPipeline;
using DynamicScene;
using Engine.Graphics;
using Engine.Rendering;
using KX.Core;

namespace KX;

/// <summary>Renders the grass of a map by GPU instancing, in a window of cells that follows the hero.</summary>
/// <remarks>The visible cells are collected only when the hero or the camera has moved a little. Until then, the last ones are drawn.</remarks>
[Exposed]
public class GPUInstancingGrass : Behaviour
{
    /// <summary>The number of grass cells along each side of a map.</summary>
    private const int MapSize = 256;

    /// <summary>How far the hero or camera moves (metres) or turns (cosine of the angle) before the cells are collected again.</summary>
    private const float MoveThreshold = 0.4f, TurnThreshold = 0.9999f;

    /// <summary>The radius of a cell's grass, and a margin for culling, which allows for small movements of the view. Both in metres.</summary>
    private const float CellRadius = 1, CullingMargin = 0.6f;

    /// <summary>How much wider the area with grass is on a graphics card than with a software renderer.</summary>
    private const float GraphicsCardFactor = 1.62f;

    private static readonly PropertyId lightMapId = "_LightMap";
    private static readonly PropertyId lightMapStrengthId = "_GlobalLightMaptIntensity";
    private static readonly PropertyId windowId = "_GrassWindow";
    private static readonly PropertyId pointsId = "_GrassPointBuffer";
    private static readonly PropertyId colorId = "_Color";
    private static readonly PropertyId attributeId = "_Attribute";

    [Exposed] public MGrassData? grassData;

    /// <summary>The material of the grass when <see cref="IsIndirect"/> is off. Otherwise that of <see cref="grassData"/> is used.</summary>
    [Exposed] public Material? GameGrassMat;
    [Exposed] public Texture? LightMapTex;
    [Exposed] public float LightMapIntensity = 0.8f;

    /// <summary>The maximum number of grass cells along x around the hero. The quality level may reduce it.</summary>
    [Exposed] public int xnum = 25;

    /// <summary>The maximum number of grass cells along z around the hero. The quality level may reduce it.</summary>
    [Exposed] public int ynum = 25;

    /// <summary>Whether <see cref="DrawGrass"/> draws the grass, rather than <see cref="DrawGrass2"/>, which leaves out every third cell.</summary>
    [Exposed] public bool IsIndirect;

    private readonly CommandBuffer commands = new("GPUInstancingGrass");
    private readonly MaterialBlock block = new();
    private readonly List<GrassConfig> cells = [];
    private Vector4[] values = [];
    private Matrix4x4[] matrices = [];

    /// <summary>
    /// GPU buffers: the visible cells, and the arguments of the draw call. Two of each are used in turn, so that one can be filled while the GPU
    /// reads the other.
    /// </summary>
    private readonly GraphicsBuffer?[] cellBuffers = new GraphicsBuffer?[2], argumentBuffers = new GraphicsBuffer?[2];
    private int bufferIndex;

    [BareReference] private Camera? cullingCamera;
    private bool wasIndirect;
    private int columns, rows;

    /// <summary>The hero's position and the camera's view when the cells were last collected. Null to collect them again.</summary>
    private (Vector3 Place, Vector3 Eye, Vector3 Forward, Vector2 Lens, int Columns)? lastView;

    private bool CanDraw => grassData is { grassList.Count: > 0 } grass && grass.GrassMesh && (IsIndirect ? grass.GrassMat : GameGrassMat);

    // ---- For scripts -----------------------------------------------------------------------------------------

    /// <summary>Selects the main camera for drawing and culling the grass.</summary>
    [Exposed] public void SetCulling() => cullingCamera = Camera.Main;

    /// <summary>Collects the grass around the hero. From then on, an indirect draw call draws it in every frame.</summary>
    [Exposed]
    public void DrawGrass()
    {
        if (!CollectCells(everyThirdIsLeftOut: false)) return;
        for (int i = 0; i < cells.Count; i++) (values[i * 3], values[(i * 3) + 1], values[(i * 3) + 2]) = (cells[i].pos, cells[i].color, cells[i].Attribute);

        bufferIndex = 1 - bufferIndex;
        ref var list = ref cellBuffers[bufferIndex];
        if (list.OrNull()?.Count < values.Length) DestroyNow(list);
        if (!list) list = new GraphicsBuffer(values.Length, 16);
        list!.SetData<Vector4>(values.AsSpan(0, cells.Count * 3));

        var (mesh, material) = (grassData!.GrassMesh!, grassData.GrassMat!);
        var part = mesh.SubMeshes[0];
        ref var count = ref argumentBuffers[bufferIndex];
        if (!count) count = new GraphicsBuffer(1, 20);
        count!.SetData<uint>([(uint)part.Count, (uint)cells.Count, (uint)part.Start, (uint)part.BaseVertex, 0]);
        block.Clear();
        block.SetBuffer(pointsId, list);
        commands.DrawIndirect(mesh, 0, material, 0, count, block: block);
    }

    /// <summary>Collects the grass around the hero, except every third cell. From then on, it is drawn by instancing in every frame.</summary>
    [Exposed]
    public void DrawGrass2()
    {
        if (!CollectCells(everyThirdIsLeftOut: true)) return;
        var colors = values.AsSpan(0, cells.Count);
        var attributes = values.AsSpan(cells.Count, cells.Count);
        if (matrices.Length < values.Length / 3) matrices = new Matrix4x4[values.Length / 3];
        for (int i = 0; i < cells.Count; i++)
        {
            matrices[i] = Matrix4x4.CreateTranslation(cells[i].pos.AsVector3());
            (colors[i], attributes[i]) = (cells[i].color with { W = cells[i].pos.W }, cells[i].Attribute);
        }

        block.Clear();
        block.SetVectors(colorId, colors);
        block.SetVectors(attributeId, attributes);
        commands.DrawInstanced(grassData!.GrassMesh!, 0, GameGrassMat!, 0, matrices.AsSpan(0, cells.Count), block);
    }

    [Exposed]
    public void ClearGrass()
    {
        if (wasIndirect) ClearCmdbuffer();
    }

    [Exposed]
    public void ClearGrass2()
    {
        if (!wasIndirect) ClearCmdbuffer();
    }

    [Exposed]
    public void ClearCmdbuffer()
    {
        if (cullingCamera is not null) CameraCommandBufferEvent.SetInstancingAfterOpaqueCMD(cullingCamera, null);
        (cullingCamera, lastView) = (null, null);
    }

    // ---- Following the hero ----------------------------------------------------------------------------------

    protected override void OnEnable()
    {
        ShaderGlobals.SetTexture(lightMapId, LightMapTex);
        ShaderGlobals.SetFloat(lightMapStrengthId, LightMapIntensity);
    }

    protected override void OnDisable() => ClearCmdbuffer();

    protected override void OnLateFrame()
    {
        if (!cullingCamera || !cullingCamera!.IsActiveAndEnabled || IsIndirect != wasIndirect) ClearCmdbuffer();
        wasIndirect = IsIndirect;
        if (!cullingCamera) SetCulling();
        if (!cullingCamera || !CanDraw) return;

        var eye = cullingCamera!.Transform;
        var place = Transform.Position = (HeroTransforms.Agent.OrNull() ?? eye).Position;
        int width = (int)(Quality.Current.GrassCells * (GraphicsDevice.IsSoftware ? 1 : GraphicsCardFactor));
        (columns, rows) = (Math.Min(xnum, width), Math.Min(ynum, width));
        ShaderGlobals.SetVector(windowId, new Vector4(place, (Math.Min(columns, rows) / 2f) - MoveThreshold));
        var projection = cullingCamera.ProjectionMatrix;
        var lens = new Vector2(projection.M11, projection.M22);
        if (lastView is { } last && last.Columns == columns && last.Lens == lens && Distance(last.Place, place) < MoveThreshold && Distance(last.Eye, eye.Position) < MoveThreshold && Vector3.Dot(last.Forward, eye.Forward) > TurnThreshold) return;

        lastView = (place, eye.Position, eye.Forward, lens, columns);
        if (IsIndirect) DrawGrass();
        else DrawGrass2();

        static float Distance(Vector3 from, Vector3 to) => MathF.Abs(from.X - to.X) + MathF.Abs(from.Z - to.Z);
    }

    protected override void Release()
    {
        base.Release();
        foreach (var buffer in (ReadOnlySpan<GraphicsBuffer?>)[.. cellBuffers, .. argumentBuffers]) DestroyNow(buffer);
    }

    /// <summary>
    /// Collects the cells around the hero that are in view or just outside it, and clears the command buffer. Returns false when there are none.
    /// </summary>
    private bool CollectCells(bool everyThirdIsLeftOut)
    {
        commands.Clear();
        cells.Clear();
        if (!cullingCamera || !CanDraw) return false;
        CameraCommandBufferEvent.SetInstancingAfterOpaqueCMD(cullingCamera!, commands);

        var place = Transform.Position;
        var (view, projection) = (cullingCamera!.ViewMatrix, cullingCamera.ProjectionMatrix);
        var toClip = view * projection;
        var aside = (CellRadius + CullingMargin) * new Vector2(MathF.Sqrt(1 + (projection.M11 * projection.M11)), MathF.Sqrt(1 + (projection.M22 * projection.M22)));
        float half = Math.Min(columns, rows) / 2f, radius = half + CellRadius;
        var all = grassData!.grassList;
        var (firstX, firstZ) = ((int)place.X - (columns / 2), (int)place.Z - (rows / 2));
        for (int x = Math.Max(0, firstX); x < Math.Min(MapSize, firstX + columns); x++)
        {
            for (int z = Math.Max(0, firstZ); z < Math.Min(MapSize, firstZ + rows); z++)
            {
                int index = (x * MapSize) + z;
                if (index >= all.Count || all[index].id == 0 || (everyThirdIsLeftOut && index % 3 == 0)) continue;
                var at = all[index].pos.AsVector3();
                if (new Vector2(at.X - place.X, at.Z - place.Z).LengthSquared() > radius * radius) continue;
                var clip = Vector4.Transform(at, toClip);
                // From the distance where the view is as high as the window is wide, the shader hides the grass.
                if (clip.W > projection.M22 * half) continue;
                if (MathF.Abs(clip.X) < clip.W + aside.X && MathF.Abs(clip.Y) < clip.W + aside.Y) cells.Add(all[index]);
            }
        }

        if (values.Length < columns * rows * 3) values = new Vector4[columns * rows * 3];
        return cells.Count > 0;
    }
}

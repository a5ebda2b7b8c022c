using CustomPipeline;
using DynamicScene;
using Engine.Graphics;
using Engine.Rendering;
using KX.Core;

namespace KX;

/// <summary>The grass of a map, in a window of cells that follows the hero.</summary>
/// <remarks>Those in view are gathered when it has moved a little, and drawn from that list until the next time.</remarks>
[Exposed]
public class GPUInstancingGrass : Behaviour
{
    /// <summary>The cells along each side of a map.</summary>
    private const int MapSize = 256;

    /// <summary>How many metres he walks, and how far the view turns, before anything is gathered anew.</summary>
    private const float Walk = 0.4f, Turn = 0.9999f;

    /// <summary>How far the grass of a cell reaches from its middle, and what a view that has not moved far enough yet may see besides.</summary>
    private const float Reach = 1, Spare = 0.6f;

    /// <summary>A graphics card has time for so much more of it.</summary>
    private const float WithCard = 1.62f;

    private static readonly PropertyId lightMapId = "_LightMap";
    private static readonly PropertyId lightMapStrengthId = "_GlobalLightMaptIntensity";
    private static readonly PropertyId windowId = "_GrassWindow";
    private static readonly PropertyId pointsId = "_GrassPointBuffer";
    private static readonly PropertyId colorId = "_Color";
    private static readonly PropertyId attributeId = "_Attribute";

    [Exposed] public MGrassData? grassData;

    /// <summary>What the plain way draws with, in place of the grass's own.</summary>
    [Exposed] public Material? GameGrassMat;
    [Exposed] public Texture? LightMapTex;
    [Exposed] public float LightMapIntensity = 0.8f;

    /// <summary>How many cells the window has at most. The quality level may want fewer.</summary>
    [Exposed] public int xnum = 25;
    [Exposed] public int ynum = 25;

    /// <summary>Whether the device reads the cells from a buffer. The plain way leaves every third one out.</summary>
    [Exposed] public bool IsIndirect;

    private readonly CommandBuffer commands = new("GPUInstancingGrass");
    private readonly MaterialBlock block = new();
    private readonly List<GrassConfig> cells = [];
    private Vector4[] values = [];
    private Matrix4x4[] matrices = [];

    /// <summary>Two buffers take turns, so that the device can still read the one while the other is filled.</summary>
    private readonly GraphicsBuffer?[] lists = new GraphicsBuffer?[2], counts = new GraphicsBuffer?[2];
    private int turn;

    [BareReference] private Camera? cullingCamera;
    private bool wasIndirect;
    private int columns, rows;

    /// <summary>From where the cells were gathered; null when there are none.</summary>
    private (Vector3 Place, Vector3 Eye, Vector3 Forward, Vector2 Lens, int Columns)? drawn;

    private bool CanDraw => grassData is { grassList.Count: > 0 } grass && grass.GrassMesh && (IsIndirect ? grass.GrassMat : GameGrassMat);

    // ---- For scripts -----------------------------------------------------------------------------------------

    /// <summary>Lets the main camera show the grass.</summary>
    [Exposed] public void SetCulling() => cullingCamera = Camera.Main;

    /// <summary>Shows the grass around the hero as it is now, from a buffer on the device, which holds three numbers of four for each cell.</summary>
    [Exposed]
    public void DrawGrass()
    {
        if (!Gather(everyThirdIsLeftOut: false)) return;
        for (int i = 0; i < cells.Count; i++) (values[i * 3], values[(i * 3) + 1], values[(i * 3) + 2]) = (cells[i].pos, cells[i].color, cells[i].Attribute);

        turn = 1 - turn;
        ref var list = ref lists[turn];
        if (list.OrNull()?.Count < values.Length) DestroyNow(list);
        if (!list) list = new GraphicsBuffer(values.Length, 16);
        list!.SetData<Vector4>(values.AsSpan(0, cells.Count * 3));

        var (mesh, material) = (grassData!.GrassMesh!, grassData.GrassMat!);
        var part = mesh.SubMeshes[0];
        ref var count = ref counts[turn];
        if (!count) count = new GraphicsBuffer(1, 20);
        count!.SetData<uint>([(uint)part.Count, (uint)cells.Count, (uint)part.Start, (uint)part.BaseVertex, 0]);
        block.Clear();
        block.SetBuffer(pointsId, list);
        commands.DrawIndirect(mesh, 0, material, 0, count, block: block);
    }

    /// <summary>The same with a matrix, a colour and an attribute for each cell.</summary>
    [Exposed]
    public void DrawGrass2()
    {
        if (!Gather(everyThirdIsLeftOut: true)) return;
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
        (cullingCamera, drawn) = (null, null);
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
        int width = (int)(Quality.Current.GrassCells * (GraphicsDevice.IsSoftware ? 1 : WithCard));
        (columns, rows) = (Math.Min(xnum, width), Math.Min(ynum, width));
        ShaderGlobals.SetVector(windowId, new Vector4(place, (Math.Min(columns, rows) / 2f) - Walk));
        var projection = cullingCamera.ProjectionMatrix;
        var lens = new Vector2(projection.M11, projection.M22);
        if (drawn is { } last && last.Columns == columns && last.Lens == lens && Way(last.Place, place) < Walk && Way(last.Eye, eye.Position) < Walk && Vector3.Dot(last.Forward, eye.Forward) > Turn) return;

        drawn = (place, eye.Position, eye.Forward, lens, columns);
        if (IsIndirect) DrawGrass();
        else DrawGrass2();

        static float Way(Vector3 from, Vector3 to) => MathF.Abs(from.X - to.X) + MathF.Abs(from.Z - to.Z);
    }

    protected override void Release()
    {
        base.Release();
        foreach (var buffer in (ReadOnlySpan<GraphicsBuffer?>)[.. lists, .. counts]) DestroyNow(buffer);
    }

    /// <summary>Collects the cells around the hero that can be seen before the view has turned far, and begins the list of commands. False when nothing grows there.</summary>
    private bool Gather(bool everyThirdIsLeftOut)
    {
        commands.Clear();
        cells.Clear();
        if (!cullingCamera || !CanDraw) return false;
        CameraCommandBufferEvent.SetInstancingAfterOpaqueCMD(cullingCamera!, commands);

        var place = Transform.Position;
        var (view, projection) = (cullingCamera!.ViewMatrix, cullingCamera.ProjectionMatrix);
        var toClip = view * projection;
        var aside = (Reach + Spare) * new Vector2(MathF.Sqrt(1 + (projection.M11 * projection.M11)), MathF.Sqrt(1 + (projection.M22 * projection.M22)));
        float half = Math.Min(columns, rows) / 2f, radius = half + Reach;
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
                // Where the picture is as high as the window is wide, the shader lets nothing of it show any more.
                if (clip.W > projection.M22 * half) continue;
                if (MathF.Abs(clip.X) < clip.W + aside.X && MathF.Abs(clip.Y) < clip.W + aside.Y) cells.Add(all[index]);
            }
        }

        if (values.Length < columns * rows * 3) values = new Vector4[columns * rows * 3];
        return cells.Count > 0;
    }
}

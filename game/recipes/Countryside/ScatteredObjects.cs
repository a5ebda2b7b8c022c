using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>
/// Adds scattered objects to a scene without a game object for each: static ones to be drawn as instances, others to be loaded around the hero.
/// </summary>
internal sealed class ScatteredObjects(RecipeContext context)
{
    /// <summary>Side of the squares in which objects are streamed, in metres: so large that objects appear far from the hero.</summary>
    private const int Square = 48;

    /// <summary>Offset of the culling camera along the main camera's view, in metres. Behind it, since the culling camera's view is narrow.</summary>
    private const float CullingCameraOffset = -60;

    private readonly List<ScatteredObject> all = [];

    public void Add(ScatteredObject thing) => all.Add(thing);

    public void AddTo(GameObject owner)
    {
        var still = all.Where(static thing => thing.Kind.As == ScatterForm.Still).GroupBy(static thing => thing.Kind).ToArray();
        if (still.Length > 0)
        {
            int[] withoutShadow = [.. Enumerable.Range(0, still.Length).Where(i => !still[i].Key.ThrowsShadow)];
            var info = context.Create<DataAsset>("InstanceObjInfo", ("objDatas", still.Select(group => Describe(group.Key, [.. group])).ToArray()));
            context.AddComponent(owner, "InstanceObjSystem", ("info", info), ("noShadowGroupIndex", withoutShadow), ("shadowCameraZOffset", CullingCameraOffset));
        }

        var streamed = all.Where(static thing => thing.Kind.As == ScatterForm.Streamed).ToArray();
        if (streamed.Length > 0) AddStreamed(owner, streamed);
    }

    private static Dictionary<string, object?> Describe(ScatterKind kind, ScatteredObject[] things) => new()
    {
        ["objCount"] = things.Length,
        ["objMesh"] = kind.Mesh,
        ["objMaterial"] = kind.Surface,
        ["objMatrix"] = Array.ConvertAll(things, static thing => thing.Matrix),
        ["objWorldBounds"] = Array.ConvertAll(things, thing => new Vector4(thing.Foot + new Vector3(0, kind.Height * thing.Size / 2, 0), kind.Height * thing.Size)),
    };

    private void AddStreamed(GameObject owner, ScatteredObject[] things)
    {
        var kinds = things.Select(static thing => thing.Kind).Distinct().ToList();
        var squares = things.Select((thing, number) => (thing.Foot, Info: new Dictionary<string, object?>
        {
            ["groupId"] = kinds.IndexOf(thing.Kind),
            ["objectId"] = number,
            ["boundsCenter"] = thing.Foot,
            ["position"] = thing.Foot,
            ["rotation"] = thing.Turn,
            ["scale"] = new Vector3(thing.Size),
        })).GroupBy(static thing => ((int)thing.Foot.X / Square, (int)thing.Foot.Z / Square), static thing => thing.Info);
        var map = context.Create<DataAsset>("SceneObjectsMap",
            ("cellSize", new Point2(Square, Square)), ("viewCellSize", new Point2(Square / 2, Square / 2)),
            ("BlockMap", squares.Select(static square => new Dictionary<string, object?> { ["infoList"] = square.ToArray() }).ToArray()));
        context.AddComponent(owner, "Example", ("data", map), ("m_Controller", context.Create<DataAsset>("SceneLoadHungry")),
            ("objectPoolMap", kinds.Select(static (kind, number) => new Dictionary<string, object?> { ["groupId"] = number, ["template"] = kind.Template }).ToArray()));
    }
}

/// <summary>A scattered object that is drawn by instancing or streamed.</summary>
/// <param name="Foot">Its position on the ground.</param>
/// <param name="Normal">The normal of the terrain.</param>
/// <param name="Turn">The rotation in degrees: the yaw, and a slight random lean about x and z.</param>
/// <param name="Size">The scale.</param>
internal sealed record ScatteredObject(ScatterKind Kind, Vector3 Foot, Vector3 Normal, Vector3 Turn, float Size)
{
    public Matrix4x4 Matrix =>
        Matrix4x4.CreateScale(Size) * Matrix4x4.CreateFromQuaternion(Mathx.Euler(Turn))
        * Matrix4x4.CreateFromQuaternion(Kind.LeansWithGround ? Mathx.FromToRotation(Vector3.UnitY, Normal) : Quaternion.Identity) * Matrix4x4.CreateTranslation(Foot);
}

using Addons.Tweens;
using Engine.Maths;
using Engine.Rendering;
using KX.Game;
using KX.Utility;

namespace KX.DevTools;

/// <summary>A horizontal curve through a list of points (x and z), used as the path for parts of an effect. Displayed as a line.</summary>
[Exposed]
public sealed class CurveMeshBuilder : Behaviour
{
    /// <summary>The number of paths that a part of a wave effect gets from one curve, each rotated by a quarter turn from the previous one.</summary>
    private const int PathsPerPart = 4;

    private readonly Way path = new();
    private LineRenderer? line;

    [Exposed, Stored] public List<Vector2> nodeList { get; set; } = [];

    /// <summary>Selects the part of the wave effect that gets the paths: 0 to 3 for the first part, 4 to 7 for the second, and so on.</summary>
    [Exposed, Stored] public int PositionIndex { get; set; }

    /// <summary>Whether the curve is displayed.</summary>
    [Exposed, Stored] public bool drawGizmos { get; set; } = true;

    /// <summary>The number of line segments between two points of <see cref="nodeList"/>.</summary>
    [Exposed, Stored] public int smooth { get; set; } = 10;

    /// <summary>The width of the displayed line in metres.</summary>
    [Exposed, Stored] public float width { get; set; } = 0.1f;

    /// <summary>The factor by which the points of <see cref="nodeList"/> are multiplied, for the path and for the displayed line.</summary>
    [Exposed, Stored] public float scale { get; set; } = 1;

    /// <summary>Returns the points of the smoothed curve in local space, multiplied by <see cref="scale"/> and rotated around the origin.</summary>
    /// <param name="angle">In degrees, anticlockwise as seen from above.</param>
    internal Vector3[] CalculateCurve(float angle = 0)
    {
        path.SetWaypoints(nodeList.ConvertAll(static point => new Vector3(point.X, 0, point.Y)), Math.Max(1, smooth), isClosed: false);
        var (sin, cos) = MathF.SinCos(angle * Mathx.DegreesToRadians);
        return [.. path.Places.Select(position => scale * new Vector3((position.X * cos) - (position.Z * sin), 0, (position.X * sin) + (position.Z * cos)))];
    }

    /// <summary>Gives a part of a wave effect four paths: this curve, and the curve rotated by 90, 180 and 270 degrees. Logs the paths.</summary>
    /// <param name="heiLongBos">All parts of the effect; <see cref="PositionIndex"/> selects one.</param>
    internal void ExportHeiLongBoPoint(IReadOnlyList<HeiLongBo> heiLongBos)
    {
        var part = heiLongBos[PositionIndex / PathsPerPart];
        part.datas = [.. Enumerable.Range(0, PathsPerPart).Select(i => new HeiLongBoPathData { index = i, paths = CalculateCurve(360f / PathsPerPart * i) })];
        LogPaths(part, $"\"datas\": [{string.Join(", ", part.datas.Select(Write))}]");
    }

    /// <summary>Gives a soul effect four paths along this curve: forwards and backwards, each level and rising. Logs the paths.</summary>
    /// <param name="height">The height, in metres, to which the rising paths lead.</param>
    internal void ExportYouhunPoint(Youhun youhun, float height)
    {
        var there = CalculateCurve();
        Vector3[] back = [.. there.Reverse()];
        (youhun.data, youhun.backData) = (Record(there), Record(back));
        (youhun.haveHeightData, youhun.backHaveHeightData) = (Record(Rise(there)), Record(Rise(back)));
        LogPaths(youhun, $"\"data\": {Write(youhun.data)}, \"backData\": {Write(youhun.backData)}, \"haveHeightData\": {Write(youhun.haveHeightData)}, \"backHaveHeightData\": {Write(youhun.backHaveHeightData)}");

        Vector3[] Rise(Vector3[] points) => [.. points.Select((point, i) => point with { Y = height / points.Length * i })];
        static HeiLongBoPathData Record(Vector3[] points) => new() { paths = points };
    }

    protected override void OnFrame()
    {
        if (!line) (line = GameObject.AddComponent<LineRenderer>()).IsInWorld = false;
        (line.Enabled, line.StartWidth, line.EndWidth) = (drawGizmos, width, width);
        if (drawGizmos) line.SetPoints(CalculateCurve());
    }

    /// <summary>Logs newly assigned paths as text for the effect's prefab, since the assignment itself is lost when the game ends.</summary>
    private static void LogPaths(PathPiece part, string values) => GameLog.Log($"Paths for the prefab of {part.Name}: {values}");

    private static string Write(HeiLongBoPathData path) =>
        $"{{ \"paths\": [{string.Join(", ", path.paths.Select(static point => $"[{Text(point.X)}, {Text(point.Y)}, {Text(point.Z)}]"))}] }}";

    private static string Text(float number) => InvariantNumbers.Text(MathF.Round(number, 2));
}

/// <summary>Assigns the curves of its <see cref="builders"/> to the parts of a wave effect, as their paths.</summary>
[Exposed]
public sealed class CurveAllBuilder : Behaviour
{
    /// <summary>The wave effect whose parts get the curves. If it has the children "0" and "1", each of them gets all curves.</summary>
    [Exposed, Stored] public GameObject? heilongboEffectPrefab { get; set; }

    [Exposed, Stored] public CurveMeshBuilder[] builders { get; set; } = [];

    [Exposed]
    public void ExportAllPath()
    {
        if (heilongboEffectPrefab.OrNull()?.Transform is not { } effect) return;
        Transform?[] groups = [effect.Find("0"), effect.Find("1")];
        foreach (var group in Array.Exists(groups, static group => group) ? groups : [effect])
        {
            var found = new List<HeiLongBo>();
            group.OrNull()?.GetComponentsInChildren(found, includeInactive: true);
            if (found.Count == 0) continue;
            foreach (var builder in builders) builder.ExportHeiLongBoPoint(found);
        }
    }
}

/// <summary>Assigns the curve of each of its <see cref="builders"/> to a soul effect. There must be at least as many effects as curves.</summary>
[Exposed]
public sealed class CurveAllBuilder_Youhun : Behaviour
{
    [Exposed, Stored] public GameObject? youhunEffectPrefab { get; set; }

    [Exposed, Stored] public CurveMeshBuilder[] builders { get; set; } = [];

    /// <summary>The height to which the souls rise, in metres.</summary>
    [Exposed, Stored] public float height { get; set; } = 2;

    [Exposed]
    public void ExportAllPath()
    {
        var found = new List<Youhun>();
        youhunEffectPrefab.OrNull()?.GetComponentsInChildren(found, includeInactive: true);
        for (int i = 0; i < builders.Length; i++) builders[i].ExportYouhunPoint(found[i], height);
    }
}

using Engine.Rendering;
using KX.Core;

namespace DynamicScene;

/// <summary>Brings the things of a level that are there only around the hero, and the piece of ground that goes with him.</summary>
/// <remarks>Before there is a hero, the camera counts.</remarks>
public sealed class Example : Behaviour
{
    /// <summary>What can stand for the things, by their kinds.</summary>
    public List<StaticObjects> objectPoolMap = [];
    public SceneObjectsMap? data;
    public SceneLoadHungry? m_Controller;

    public TerrainData? terriainData;
    public DynamicTerrainController? teriain;

    private static readonly List<Example> all = [];

    private SceneBlockList? tree;
    private Vector3 oldPos;

    /// <summary>The last one that came.</summary>
    public static Example? instance => all.LastOrDefault();

    /// <summary>The first one of a scene, whose things others there may name.</summary>
    internal static Example? Of(Scene? scene) => all.Find(level => level.GameObject.Scene == scene);

    /// <summary>The thing of a number, if it is there.</summary>
    public SceneObject? FindSceneObjectById(int id) => m_Controller.OrNull()?.FindSceneObjectById(id);

    /// <summary>The same wherever the hero is, by a place in its square.</summary>
    public SceneObject? FindSceneObjectByInfo(int id, Vector3 position) => tree?.FindSceneObj(id, position);

    protected override void OnAdded() => all.Add(this);

    protected override void OnFirstFrame()
    {
        teriain.OrNull()?.Init(terriainData.OrNull(), Transform);
        if (!data || !m_Controller) return;
        m_Controller!.Init(tree = new SceneBlockList(data!));
        m_Controller.CacheInit(objectPoolMap, Transform);
        foreach (var block in data!.BlockMap)
            foreach (var info in block.infoList) m_Controller.AddSceneBlockObject(info);
    }

    protected override void OnFrame()
    {
        if ((HeroTransforms.Agent.OrNull() ?? Camera.Main.OrNull()?.Transform) is not { } player) return;
        if (tree is not null)
        {
            if (SkipBlock(player.Position)) m_Controller!.RefreshRight();
            m_Controller!.RefreshDetector(player.Position);
        }

        teriain.OrNull()?.Detect(player.Position);
    }

    protected override void OnDestroy()
    {
        all.Remove(this);
        m_Controller.OrNull()?.Dispose();
        teriain.OrNull()?.Dispose();
    }

    /// <summary>Whether the hero has jumped since the last frame.</summary>
    private bool SkipBlock(Vector3 place)
    {
        var way = Vector3.Abs(place - oldPos);
        oldPos = place;
        return MathF.Max(way.X, way.Z) > data!.viewCellSize.X;
    }
}

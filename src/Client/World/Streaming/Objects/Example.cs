using Engine.Rendering;
using KX.Core;

namespace DynamicScene;

/// <summary>Streams the scene objects of a level around the hero, and moves the terrain mesh along.</summary>
/// <remarks>Before there is a hero, the camera's position is used.</remarks>
public sealed class Example : Behaviour
{
    /// <summary>The pooled game objects for each type of scene object.</summary>
    public List<StaticObjects> objectPoolMap = [];
    public SceneObjectsMap? data;
    public SceneLoadHungry? m_Controller;

    public TerrainData? terriainData;
    public DynamicTerrainController? teriain;

    private static readonly List<Example> all = [];

    private SceneBlockList? tree;
    private Vector3 oldPos;

    /// <summary>The most recently loaded instance.</summary>
    public static Example? instance => all.LastOrDefault();

    /// <summary>Returns the instance in a scene, or null.</summary>
    internal static Example? FindIn(Scene? scene) => all.Find(level => level.GameObject.Scene == scene);

    /// <summary>Returns the scene object with an id, or null if it is not near the hero.</summary>
    public SceneObject? FindSceneObjectById(int id) => m_Controller.OrNull()?.FindSceneObjectById(id);

    /// <summary>Returns the scene object with an id, even if it is far from the hero.</summary>
    /// <param name="position">Any position in the grid cell of the object.</param>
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
            if (HasTeleported(player.Position)) m_Controller!.RefreshRight();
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

    /// <summary>Returns whether the hero has teleported since the last call, and stores the position for the next one.</summary>
    private bool HasTeleported(Vector3 place)
    {
        var movement = Vector3.Abs(place - oldPos);
        oldPos = place;
        return MathF.Max(movement.X, movement.Z) > data!.viewCellSize.X;
    }
}

using Engine.Assets.Kinds;

namespace Engine.Assets;

/// <summary>Loads a scene with its dependencies, and then activates its objects.</summary>
/// <remarks>Several scenes can load at the same time. One that replaces the others waits for all earlier loads.</remarks>
internal sealed class SceneOperation : LoadOperation<Scene>
{
    private static readonly List<SceneOperation> running = [];

    private readonly bool added;
    private readonly AssetEntry? entry;
    private readonly LoadGroup? group;
    private Queue<GameObject>? oldRoots;
    private Scene? scene;
    private SceneActivation? activation;

    public SceneOperation(string name, AssetEntry? stored, bool added)
    {
        this.added = added;
        if (stored is null)
        {
            string error = $"There is no scene {name} in any open bundle.";
            Log.Error(error);
            Fail(error);
            return;
        }

        entry = stored.CreateFresh();
        group = new LoadGroup(entry);
        group.Gather(LoadBudget.OfMilliseconds(InitialBudget));
        LoadQueue.Add(this);
        running.Add(this);
        Completed += _ => running.Remove(this);
    }

    public override float Progress => IsDone ? 1 : 0.99f * group!.Progress;

    /// <summary>
    /// Cancels the load. If the scene is already being activated, it is destroyed. Old scenes whose destruction has begun are destroyed completely.
    /// </summary>
    public override void Cancel()
    {
        if (IsDone) return;
        Fail("The load was cancelled.");
        if (scene is null && oldRoots is not null) DestroyOldScenes();
        if (scene is not null && !IsAdvancing) Scenes.Destroy(scene);
    }

    protected override void Continue(LoadBudget budget)
    {
        if (scene is null)
        {
            if (oldRoots is null && !group!.Advance(budget)) return;
            if (entry!.Asset is not SceneContent content)
            {
                Fail($"{entry} can't be loaded.");
                return;
            }

            if (!AwaitEarlierOnes(budget) || (!added && !EmptyOldScenes(budget))) return;

            // A hook of a destroyed object or of another scene may have cancelled the load.
            if (IsDone) return;
            Open(content);
        }

        using var region = Profiler.Region("Scene awakes");
        if (!activation!.Advance(budget) && !IsDone) return;
        if (IsDone) Scenes.Destroy(scene!);
        else if (scene!.IsLoaded) Succeed(scene);
        else Fail($"{entry} was unloaded during its activation.");
    }

    /// <summary>
    /// Waits for earlier loads: an added scene until replacing ones have destroyed the old scenes, a replacing scene until all are complete.
    /// Returns whether the wait is over.
    /// </summary>
    private bool AwaitEarlierOnes(LoadBudget budget)
    {
        // An operation that is advancing right now is waiting for this one, in a hook of its scene. Waiting for it would be a deadlock.
        while (running.Find(other => other == this || !(other.IsAdvancing || (added && (other.added || other.scene is not null)))) is { } first && first != this)
        {
            if (!budget.IsUnlimited) return false;
            first.Finish();
        }

        return true;
    }

    /// <summary>Destroys the objects of the old scenes over several frames, to avoid a stall. Returns true when all are gone.</summary>
    /// <remarks>Meanwhile, the frame hooks and routines of the old scenes are suspended: they could need destroyed objects.</remarks>
    private bool EmptyOldScenes(LoadBudget budget)
    {
        if (oldRoots is null)
        {
            oldRoots = new Queue<GameObject>(Scenes.Loaded.SelectMany(static old => old.Roots));
            foreach (var old in Scenes.Loaded) old.IsSuspended = true;
        }

        while (!budget.IsSpent && oldRoots.TryDequeue(out var root))
            // The destruction hook of another object may have moved this one to the lasting scene.
            if (root.Scene != Scenes.Lasting) EngineObject.DestroyNow(root);
        return oldRoots.Count == 0;
    }

    private static void DestroyOldScenes()
    {
        foreach (var old in Scenes.Loaded.ToArray()) Scenes.Destroy(old);
    }

    private void Open(SceneContent content)
    {
        scene = new Scene(entry!.Name) { Path = entry.Bundle.Name };
        if (!added) DestroyOldScenes();
        Scenes.Add(scene);
        if (!added)
        {
            Scenes.SetActive(scene);
            Time.LevelLoadTime = Time.GameTime;
        }

        activation = new SceneActivation(content.Roots, scene);
    }
}

/// <summary>Unloads a scene, in the next frame at the earliest.</summary>
internal sealed class SceneUnloadOperation : LoadOperation<Scene>
{
    private readonly Scene scene;

    public SceneUnloadOperation(Scene scene)
    {
        this.scene = scene;
        LoadQueue.Add(this);
    }

    protected override void Continue(LoadBudget budget)
    {
        if (scene.IsLoaded) Scenes.Destroy(scene);
        Succeed();
    }
}

using Engine.Assets.Kinds;

namespace Engine.Assets;

/// <summary>Loads what a scene refers to, builds its objects asleep, and wakes them when all are there.</summary>
/// <remarks>Several can load at once. A scene that replaces the others appears after all that were asked for before it, and before all that were asked for later.</remarks>
internal sealed class SceneOperation : LoadOperation<Scene>
{
    private static readonly List<SceneOperation> running = [];

    private readonly bool added;
    private readonly AssetEntry? entry;
    private readonly LoadGroup? group;
    private Queue<GameObject>? leaving;
    private Scene? scene;
    private Awakening? awakening;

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

        entry = stored.CreateTwin();
        group = new LoadGroup(entry);
        group.Gather(LoadBudget.OfMilliseconds(FirstMoment));
        LoadQueue.Add(this);
        running.Add(this);
        Completed += _ => running.Remove(this);
    }

    public override float Progress => IsDone ? 1 : 0.99f * group!.Progress;

    /// <summary>The scene does not appear, or goes again if it is just awaking. Old ones that are half empty go wholly.</summary>
    public override void Cancel()
    {
        if (IsDone) return;
        Fail("The load was given up.");
        if (scene is null && leaving is not null) DestroyOldScenes();
        if (scene is not null && !IsAdvancing) Scenes.Destroy(scene);
    }

    protected override void Continue(LoadBudget budget)
    {
        if (scene is null)
        {
            if (leaving is null && !group!.Advance(budget)) return;
            if (entry!.Asset is not SceneContent content)
            {
                Fail($"{entry} can't be loaded.");
                return;
            }

            if (!AwaitEarlierOnes(budget) || (!added && !EmptyOldScenes(budget))) return;

            // A farewell, or the hook of another scene, may have given up the load.
            if (IsDone) return;
            Open(content);
        }

        using var region = Profiler.Region("Scene awakes");
        if (!awakening!.Advance(budget) && !IsDone) return;
        if (IsDone) Scenes.Destroy(scene!);
        else if (scene!.IsLoaded) Succeed(scene);
        else Fail($"{entry} was unloaded while it awoke.");
    }

    /// <summary>True when nothing is left to wait for: an added scene needs those that replace the others to be open, and one that replaces them needs all to have ended.</summary>
    private bool AwaitEarlierOnes(LoadBudget budget)
    {
        // One that takes a step right now waits for this one, in a hook of its scene.
        while (running.Find(other => other == this || !(other.IsAdvancing || (added && (other.added || other.scene is not null)))) is { } first && first != this)
        {
            if (!budget.IsUnlimited) return false;
            first.Finish();
        }

        return true;
    }

    /// <summary>Lets what the old scenes hold go little by little, so that no frame has to destroy it all. True when it is gone.</summary>
    /// <remarks>Meanwhile nothing in them runs, so nobody misses what has gone. What a farewell keeps across scenes stays.</remarks>
    private bool EmptyOldScenes(LoadBudget budget)
    {
        if (leaving is null)
        {
            leaving = new Queue<GameObject>(Scenes.Loaded.SelectMany(static old => old.Roots));
            foreach (var old in Scenes.Loaded) old.IsAtRest = true;
        }

        while (!budget.IsSpent && leaving.TryDequeue(out var root))
            if (root.Scene != Scenes.Lasting) EngineObject.DestroyNow(root);
        return leaving.Count == 0;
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

        awakening = new Awakening(content.Roots, scene);
    }
}

/// <summary>Destroys a scene at the start of the next frame.</summary>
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

using Engine.Assets.Kinds;

namespace Engine.Assets;

/// <summary>Loads what a scene refers to, builds its objects asleep, and wakes them together.</summary>
internal sealed class SceneOperation : LoadOperation<Scene>
{
    private readonly bool added;
    private readonly AssetEntry? entry;
    private readonly LoadGroup? group;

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
        group.Start();
        LoadQueue.Add(this);
    }

    public override float Progress => IsDone ? 1 : 0.99f * group!.Progress;

    /// <summary>The scene does not appear, and the others stay.</summary>
    public override void Cancel() => Fail("The load was given up.");

    protected override void Continue(LoadBudget budget)
    {
        if (!group!.Advance(budget)) return;

        // All objects awake together, so that begins early in a frame.
        if (budget.IsHalfSpent) return;
        if (entry!.Asset is not SceneContent content)
        {
            Fail($"{entry} can't be loaded.");
            return;
        }

        // One of its own hooks may have given it up.
        var scene = Open(content);
        if (IsDone) Scenes.Destroy(scene);
        else Succeed(scene);
    }

    private Scene Open(SceneContent content)
    {
        using var region = Profiler.Region("Scene awakes");
        var scene = new Scene(entry!.Name) { Path = entry.Bundle.Name };
        if (!added)
            foreach (var old in Scenes.Loaded.ToArray()) Scenes.Destroy(old);

        Scenes.Add(scene);
        if (!added)
        {
            Scenes.SetActive(scene);
            Time.LevelLoadTime = Time.GameTime;
        }

        GameObject.EnterTogether(content.Roots, scene);
        return scene;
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

namespace Engine.Navigation;

/// <summary>Adds a navigation mesh to the world: the stored one, or one that <see cref="Build"/> creates from colliders.</summary>
public sealed class NavigationSurface : Behaviour
{
    [BareReference] private NavigationMeshData? shown;

    [Stored]
    public NavigationMeshData? Data
    {
        get;
        set
        {
            field = value;
            Show(IsActiveAndEnabled ? value : null);
        }
    }

    [Stored] public NavigationSettings Settings { get; set; } = new();

    /// <summary>The layers whose colliders <see cref="Build"/> uses. Triggers, character controllers and simulated bodies are always
    /// ignored.</summary>
    [Stored] public LayerMask Layers { get; set; } = LayerMask.All;

    /// <summary>Builds the mesh from the current colliders of all loaded scenes, and uses it from now on. Blocks until it is complete.</summary>
    public void Build() => Data = Collect().Build();

    /// <summary>Builds the mesh from the current colliders of all loaded scenes on background threads. It replaces the old one some frames
    /// later.</summary>
    public Operation BuildInBackground() => new NavigationBuild(this, Collect());

    protected internal override void OnEnable() => Show(Data);

    protected internal override void OnDisable() => Show(null);

    private NavigationMeshBuilder Collect()
    {
        var builder = new NavigationMeshBuilder(Settings);
        foreach (var scene in (IEnumerable<Scene>)[.. Scenes.Loaded, Scenes.Lasting])
            foreach (var root in scene.Roots) builder.Add(root, Layers);
        return builder;
    }

    private void Show(NavigationMeshData? data)
    {
        if (ReferenceEquals(shown, data)) return;
        if (shown is not null) NavigationWorld.Remove(shown);
        shown = data;
        if (!data) return;
        NavigationWorld.Add(data);

        // Updates the mesh now, while the scene is loading. Otherwise the first agent's query would do it in the middle of a frame.
        _ = NavigationWorld.Mesh;
    }
}

namespace Engine.Navigation;

/// <summary>Lays a navigation mesh into the scene: a stored one, or one built from the colliders that stand there.</summary>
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

    /// <summary>The layers whose colliders are ground or stand in the way. Triggers and moving bodies never do.</summary>
    [Stored] public LayerMask Layers { get; set; } = LayerMask.All;

    /// <summary>Builds the mesh from all colliders as they are now, and uses it from here on.</summary>
    public void Build() => Data = Collect().Build();

    /// <summary>The same beside the game: the colliders are taken as they are now, the mesh comes some frames later.</summary>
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

        // A scene may take its time to awake. Later an agent would need the mesh at once, in the middle of a frame.
        _ = NavigationWorld.Mesh;
    }
}

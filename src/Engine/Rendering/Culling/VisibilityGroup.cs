namespace Engine.Rendering;

/// <summary>Watches a list of spheres and raises an event when one enters or leaves a camera's view.</summary>
public sealed class VisibilityGroup : IDisposable
{
    private static readonly List<VisibilityGroup> all = [];
    private Vector4[] spheres = [];
    private bool[] visible = [];

    public VisibilityGroup() => all.Add(this);

    /// <summary>Raised with the index of a sphere when it enters or leaves the view, and whether it is visible now.</summary>
    public event Action<int, bool>? Changed;

    /// <summary>The camera for whose view the visibility is determined; null to pause the updates.</summary>
    public Camera? Camera { get; set; }

    public int Count { get; private set; }

    /// <summary>Sets the spheres by centre and radius. All count as invisible until the next frame.</summary>
    public void SetSpheres(ReadOnlySpan<Vector4> centersAndRadii)
    {
        Count = centersAndRadii.Length;
        if (spheres.Length < Count) spheres = new Vector4[Count];
        centersAndRadii.CopyTo(spheres);
        visible = new bool[Count];
    }

    public bool IsVisible(int index) => index < Count && visible[index];

    public void Dispose()
    {
        all.Remove(this);
        Changed = null;
    }

    internal static void UpdateAll()
    {
        for (int i = 0; i < all.Count; i++) all[i].Update();
    }

    private void Update()
    {
        if (!Camera) return;
        var view = new Frustum(Camera!.ViewMatrix * Camera.ProjectionMatrix);
        for (int i = 0; i < Count; i++)
        {
            bool seen = view.Touches(spheres[i].AsVector3(), spheres[i].W);
            if (seen == visible[i]) continue;
            visible[i] = seen;
            Changed?.Invoke(i, seen);
        }
    }
}

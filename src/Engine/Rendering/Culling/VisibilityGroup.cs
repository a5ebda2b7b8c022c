namespace Engine.Rendering;

/// <summary>Watches many places at once and tells when one comes into a camera's view or leaves it.</summary>
public sealed class VisibilityGroup : IDisposable
{
    private static readonly List<VisibilityGroup> all = [];
    private Vector4[] spheres = [];
    private bool[] visible = [];

    public VisibilityGroup() => all.Add(this);

    /// <summary>A sphere came into view, or left it: its number, and whether it is seen now.</summary>
    public event Action<int, bool>? Changed;

    /// <summary>Whose view counts; without one, nothing changes.</summary>
    public Camera? Camera { get; set; }

    public int Count { get; private set; }

    /// <summary>Sets what is watched: centre and radius of each sphere. None counts as seen until the next frame.</summary>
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

    internal static void TellAll()
    {
        for (int i = 0; i < all.Count; i++) all[i].Tell();
    }

    private void Tell()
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

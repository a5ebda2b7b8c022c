namespace KX;

/// <summary>The volumes of one kind that the hero is in. What the last one wants lasts until he has left all of them.</summary>
/// <param name="begin">Has the world look as a volume wants, until the answer is let go of.</param>
internal sealed class VolumeStack<T>(Func<T, IDisposable?> begin) where T : AreaComponent
{
    private readonly List<T> volumes = [];
    private IDisposable? look;

    public void Add(T volume)
    {
        if (volumes.Contains(volume)) return;
        volumes.Add(volume);
        look?.Dispose();
        look = begin(volume);
    }

    public void Remove(T volume)
    {
        if (!volumes.Remove(volume) || volumes.Count > 0) return;
        look?.Dispose();
        look = null;
    }
}

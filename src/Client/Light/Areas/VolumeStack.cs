namespace KX;

/// <summary>
/// The areas of one type that the hero is in. Not a stack: the area entered last stays in effect until the hero has left all of them.
/// </summary>
/// <param name="begin">Applies the settings of an area until the returned object is disposed.</param>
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

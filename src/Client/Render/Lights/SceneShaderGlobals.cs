namespace CustomPipeline;

/// <summary>Shader globals that several components of one type can set. The most recently added component wins; without any, the defaults apply.</summary>
/// <param name="none">Holds the default values.</param>
internal sealed class SceneShaderGlobals<T>(T none, Action<T> tell) where T : Behaviour
{
    private readonly List<T> all = [];

    public T? Last => all.Count > 0 ? all[^1] : null;

    public void Add(T one)
    {
        all.Add(one);
        tell(one);
    }

    public void Remove(T one)
    {
        if (all.Remove(one)) tell(Last.OrNull() ?? none);
    }
}

namespace CustomPipeline;

/// <summary>What components of one kind tell the shaders: the last that came says it, and when the last is gone, nobody has said anything.</summary>
/// <param name="none">Has the values that shaders begin with.</param>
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

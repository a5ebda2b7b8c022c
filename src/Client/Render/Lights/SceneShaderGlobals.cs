namespace CustomPipeline;

/// <summary>Shader globals that several components of one type can set. The most recently added component wins; without any, the defaults apply.</summary>
/// <param name="defaults">A component that holds the default values.</param>
/// <param name="apply">Sets the shader globals to the values of a component.</param>
internal sealed class SceneShaderGlobals<T>(T defaults, Action<T> apply) where T : Behaviour
{
    private readonly List<T> components = [];

    public T? Last => components.Count > 0 ? components[^1] : null;

    public void Add(T component)
    {
        components.Add(component);
        apply(component);
    }

    public void Remove(T component)
    {
        if (components.Remove(component)) apply(Last.OrNull() ?? defaults);
    }
}

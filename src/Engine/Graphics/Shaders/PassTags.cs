namespace Engine.Graphics;

/// <summary>The tags that select the shader passes for a draw. Reuse the object: shaders cache the passes for each.</summary>
public sealed class PassTags(params string[] tags)
{
    /// <summary>Selects all passes.</summary>
    public static readonly PassTags Any = new();

    public IReadOnlyList<string> Tags => tags;

    /// <summary>Returns the indices of all passes of a shader that have one of these tags, in the order of the tags.</summary>
    internal int[] In(Shader shader)
    {
        if (ReferenceEquals(shader.LastTags, this)) return shader.LastPasses;
        shader.LastTags = this;
        return shader.LastPasses = Find(shader);
    }

    private int[] Find(Shader shader)
    {
        if (shader.TaggedPasses.TryGetValue(this, out int[]? known)) return known;
        var found = new List<int>();
        if (tags.Length == 0) found.AddRange(Enumerable.Range(0, shader.Passes.Count));
        foreach (string tag in tags)
            for (int i = 0; i < shader.Passes.Count; i++)
                if (shader.Passes[i].Tag == tag) found.Add(i);
        return shader.TaggedPasses[this] = [.. found];
    }
}

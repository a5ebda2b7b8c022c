namespace Engine.Rendering;

/// <summary>Everything in the scene that can be seen, by place.</summary>
internal static class RenderWorld
{
    private static readonly Stack<int> free = new();
    private static Renderer?[] renderers = new Renderer?[256];
    private static int count;

    public static ReadOnlySpan<Renderer?> Renderers => renderers.AsSpan(0, count);

    public static void Add(Renderer renderer)
    {
        if (renderer.Slot >= 0) return;
        int slot = free.TryPop(out int reused) ? reused : count++;
        if (slot >= renderers.Length) Array.Resize(ref renderers, renderers.Length * 2);
        renderers[slot] = renderer;
        renderer.Slot = slot;
    }

    public static void Remove(Renderer renderer)
    {
        if (renderer.Slot < 0) return;
        renderers[renderer.Slot] = null;
        free.Push(renderer.Slot);
        renderer.Slot = -1;
    }

    /// <summary>The renderer's mesh, materials or bounds are others now.</summary>
    public static void Touch(Renderer renderer)
    {
    }
}

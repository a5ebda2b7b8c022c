/*
 * Lends render targets by exact description: Take removes a match from the free list or creates a
 * target, Return lists it again with the current frame number, and FreeUnused destroys those that
 * have waited too long.
 */
namespace Engine.Graphics;

/// <summary>A pool of render targets for use within a frame. Targets that stay unused for a while are freed.</summary>
internal static class RenderTexturePool
{
    private const int FramesKept = 30;

    private static readonly List<(RenderTexture Texture, int Frame)> free = [];

    public static RenderTexture Take(RenderTextureDescription description, TextureFilter filter, string name)
    {
        // RenderTexture raises its own sizes to at least 1, so a request for 0 x 0 must become 1 x
        // 1 here to equal a stored description.
        description = description with { Width = Math.Max(1, description.Width), Height = Math.Max(1, description.Height) };
        RenderTexture? found = null;
        for (int i = free.Count - 1; i >= 0 && !found; i--)
        {
            if (free[i].Texture.Description != description) continue;
            found = free[i].Texture;
            free.RemoveAt(i);
        }

        found = found.OrNull() ?? new RenderTexture(description);
        found.Name = name;
        found.Filter = filter;
        found.Wrap = TextureWrap.Clamp;
        return found;
    }

    public static void Return(RenderTexture? texture)
    {
        if (texture) free.Add((texture!, Time.FrameCount));
    }

    public static void FreeUnused()
    {
        for (int i = free.Count - 1; i >= 0; i--)
        {
            // A target returned in frame 100 is kept through frame 129 and can go from frame 130.
            if (Time.FrameCount - free[i].Frame < FramesKept) continue;
            EngineObject.DestroyNow(free[i].Texture);
            free.RemoveAt(i);
        }
    }
}

using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>Another OpenGL context that has its meshes and textures in common with a window's. Any thread may take it, one at a time.</summary>
public sealed unsafe class SharedContext
{
    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;

    /// <param name="window">An unseen window: two contexts can't draw into one at the same time.</param>
    internal SharedContext(SDL_Window* window, SDL_GLContextState* context)
    {
        this.window = window;
        this.context = context;
    }

    /// <summary>Makes it the context of this thread.</summary>
    public bool TryTake() => SDL_GL_MakeCurrent(window, context);

    /// <summary>Leaves it to the next thread.</summary>
    public void Leave() => SDL_GL_MakeCurrent(window, null);

    internal void Destroy()
    {
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
    }
}

using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>Another OpenGL context that has its meshes and textures in common with a window's. Any thread may take it, one at a time.</summary>
public sealed unsafe class SharedContext
{
    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;
    private readonly Lock use = new();
    private bool isGone;

    /// <param name="window">An unseen window: two contexts can't draw into one at the same time.</param>
    internal SharedContext(SDL_Window* window, SDL_GLContextState* context)
    {
        this.window = window;
        this.context = context;
    }

    /// <summary>Makes it the context of this thread, which then has to leave it. False when that can't be, as after the window's end.</summary>
    public bool TryTake()
    {
        use.Enter();
        if (!isGone && SDL_GL_MakeCurrent(window, context)) return true;
        use.Exit();
        return false;
    }

    /// <summary>Leaves it to the next thread.</summary>
    public void Leave()
    {
        SDL_GL_MakeCurrent(window, null);
        use.Exit();
    }

    /// <summary>Waits for the thread that has it: players also close the window while something loads.</summary>
    internal void Destroy()
    {
        lock (use)
        {
            isGone = true;
            SDL_GL_DestroyContext(context);
            SDL_DestroyWindow(window);
        }
    }
}

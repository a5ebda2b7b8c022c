using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>A background thread with an OpenGL context that shares meshes and textures with the window's context.</summary>
/// <remarks>
/// Other threads must not use the context. The graphics driver cleans up when a thread that used it ends, and a thread of the pool may
/// end after the driver is unloaded. Disposing of the window waits for the end of this thread.
/// </remarks>
public sealed unsafe class SharedContext
{
    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;
    private readonly SDL_Thread* thread;
    private readonly Lock turn = new();
    private readonly SemaphoreSlim begin = new(0);
    private readonly SemaphoreSlim done = new(0);
    private Action? work;
    private bool hasRun;
    private ExceptionDispatchInfo? failure;
    private bool isGone;

    /// <summary>Starts the background thread that uses an OpenGL context.</summary>
    /// <param name="window">A hidden window, since two contexts can't draw into the same one at the same time.</param>
    internal SharedContext(SDL_Window* window, SDL_GLContextState* context)
    {
        this.window = window;
        this.context = context;

        // Thread.Join would return before the driver has cleaned up; SDL waits for the very end.
        fixed (byte* name = "Uploads"u8)
            thread = SDL_CreateThreadRuntime(&Serve, name, GCHandle.ToIntPtr(GCHandle.Alloc(this)), 0, 0);
        isGone = thread == null;
    }

    /// <summary>Runs an action in this context, waits for it and rethrows its exception. Returns false when that isn't possible, as after the
    /// window was closed.</summary>
    public bool TryRun(Action action)
    {
        lock (turn)
        {
            if (isGone) return false;
            work = action;
            begin.Release();
            done.Wait();

            // Releases the objects that the action refers to, which would otherwise stay until the next one.
            work = null;
            failure?.Throw();
            return hasRun;
        }
    }

    /// <summary>Waits for the action in <see cref="TryRun"/>, and refuses further ones: players may close the window while something loads.</summary>
    internal void Close()
    {
        lock (turn) isGone = true;
    }

    internal void Destroy()
    {
        Close();
        // A wake-up without work ends the thread.
        begin.Release();
        SDL_WaitThread(thread, null);
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Serve(nint self)
    {
        var handle = GCHandle.FromIntPtr(self);
        ((SharedContext)handle.Target!).Serve();
        handle.Free();
        return 0;
    }

    private void Serve()
    {
        while (true)
        {
            begin.Wait();
            if (work is null) break;
            RunWork(work);
            done.Release();
        }

        SDL_GL_MakeCurrent(window, null);
    }

    private void RunWork(Action action)
    {
        failure = null;
        try
        {
            hasRun = SDL_GL_MakeCurrent(window, context);
            if (hasRun) action();
        }
        catch (Exception exception)
        {
            failure = ExceptionDispatchInfo.Capture(exception);
        }
    }
}

using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>A thread beside the main one, with an OpenGL context that has its meshes and textures in common with a window's.</summary>
/// <remarks>
/// Graphics drivers tidy up after every thread that ever used them, at the moment it ends. Threads of the pool may end after
/// the window, when the driver is no longer there. So only this one uses the context, and the window waits for its end.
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

    /// <param name="window">An unseen window: two contexts can't draw into one at the same time.</param>
    internal SharedContext(SDL_Window* window, SDL_GLContextState* context)
    {
        this.window = window;
        this.context = context;

        // Thread.Join would return before the driver has tidied up; SDL waits for the very end.
        fixed (byte* name = "Uploads"u8)
            thread = SDL_CreateThreadRuntime(&Serve, name, GCHandle.ToIntPtr(GCHandle.Alloc(this)), 0, 0);
        isGone = thread == null;
    }

    /// <summary>Runs something in this context and waits for it. False when that can't be, as after the window's end.</summary>
    public bool TryRun(Action action)
    {
        lock (turn)
        {
            if (isGone) return false;
            work = action;
            begin.Release();
            done.Wait();

            // What it was about may go before the next work comes.
            work = null;
            failure?.Throw();
            return hasRun;
        }
    }

    /// <summary>Waits for what still runs: players also close the window while something loads. Nothing more will.</summary>
    internal void Close()
    {
        lock (turn) isGone = true;
    }

    internal void Destroy()
    {
        Close();
        // To begin without any work is the end.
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

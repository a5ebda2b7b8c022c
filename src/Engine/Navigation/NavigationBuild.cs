namespace Engine.Navigation;

/// <summary>The operation that builds a navigation mesh on background threads and then assigns it to its surface.</summary>
internal sealed class NavigationBuild : Operation
{
    private readonly NavigationSurface surface;
    private readonly Task<NavigationMeshData> work;

    public NavigationBuild(NavigationSurface surface, NavigationMeshBuilder builder)
    {
        this.surface = surface;
        work = Task.Run(builder.Build);
        work.ContinueWith(_ => MainThread.Post(Finish), TaskScheduler.Default);
    }

    public override void Finish()
    {
        if (IsDone) return;
        try
        {
            var data = work.GetAwaiter().GetResult();
            if (surface) surface.Data = data;
            Succeed();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, surface);
            Fail(exception.Message);
        }
    }
}

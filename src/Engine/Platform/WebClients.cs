namespace Engine.Platform;

/// <summary>The HTTP clients, each with a connection pool, that all requests share.</summary>
internal static class WebClients
{
    private static readonly Lazy<HttpClient> withProxy = new(static () => Create(useProxy: true));
    private static readonly Lazy<HttpClient> direct = new(static () => Create(useProxy: false));

    public static HttpClient For(bool useProxy) => (useProxy ? withProxy : direct).Value;

    private static HttpClient Create(bool useProxy) => new(new SocketsHttpHandler
    {
        UseProxy = useProxy,
        UseCookies = false,
        // Limits the lifetime of connections, so that changed DNS entries are noticed while the game runs.
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };
}

namespace Engine.Platform;

/// <summary>The connections that all calls share.</summary>
internal static class WebClients
{
    private static readonly Lazy<HttpClient> withProxy = new(static () => Create(useProxy: true));
    private static readonly Lazy<HttpClient> direct = new(static () => Create(useProxy: false));

    public static HttpClient For(bool useProxy) => (useProxy ? withProxy : direct).Value;

    private static HttpClient Create(bool useProxy) => new(new SocketsHttpHandler
    {
        UseProxy = useProxy,
        UseCookies = false,
        // Servers move while the game runs; a connection that lives for ever would never notice.
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };
}

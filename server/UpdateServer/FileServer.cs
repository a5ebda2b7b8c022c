using System.IO.Pipelines;
using System.Net.Sockets;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace UpdateServer;

/// <summary>An HTTP server for the files of one folder.</summary>
public class FileServer : IHttpApplication<HttpContext>, IDisposable
{
    private const int MaxConnections = 10000;

    /// <summary>
    /// The default maximum of connections from one address: enough for 120 players behind it, whose games each download up to 16 files at once.
    /// </summary>
    private const int MaxPerAddress = 2000;

    private readonly KestrelServer listener;
    private readonly string root;

    /// <summary>Starts the server, which runs until it is disposed. Throws an <see cref="IOException"/> if the port is in use.</summary>
    /// <param name="maxPerAddress">
    /// The maximum of connections from one address, except 127.0.0.1 and ::1: each further one closes the oldest. Null for the default.
    /// </param>
    public FileServer(string folder, int port, int? maxPerAddress = null)
    {
        root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder)) + Path.DirectorySeparatorChar;
        Address = $"http://127.0.0.1:{port}/";
        var options = new KestrelServerOptions();
        // Accepts any host name.
        options.ListenAnyIP(port, static listener => listener.Protocols = HttpProtocols.Http1);
        // Short, since idle connections count towards the limits.
        options.Limits.KeepAliveTimeout = TimeSpan.FromSeconds(10);
        // Each connection needs a second file for its download.
        int maxConnections = Math.Min(MaxConnections, FileDescriptorLimit.Available / 2 ?? MaxConnections);
        // Where the system allows only few files, no address gets more than a quarter of the connections.
        var limiter = new ConnectionLimiter(maxConnections, maxPerAddress ?? Math.Clamp(maxConnections / 4, 1, MaxPerAddress)) { ExemptsLoopback = true };
        listener = new KestrelServer(Options.Create(options), limiter, NullLoggerFactory.Instance);
        try
        {
            listener.StartAsync(this, CancellationToken.None).GetAwaiter().GetResult();
        }
        catch (Exception exception) when (exception is IOException or SocketException)
        {
            throw new IOException($"Port {port} can't be used: {exception.Message}", exception);
        }
    }

    public string Address { get; }

    public void Dispose()
    {
        // Doesn't wait for pending downloads.
        listener.StopAsync(new CancellationToken(canceled: true)).GetAwaiter().GetResult();
        listener.Dispose();
        GC.SuppressFinalize(this);
    }

    HttpContext IHttpApplication<HttpContext>.CreateContext(IFeatureCollection contextFeatures) => new DefaultHttpContext(contextFeatures);

    /// <summary>Answers a request with the file at its path. Ignores the query, and duplicate slashes, which some clients send.</summary>
    async Task IHttpApplication<HttpContext>.ProcessRequestAsync(HttpContext context)
    {
        try
        {
            await Answer(string.Join('/', context.Request.Path.Value!.Split('/', StringSplitOptions.RemoveEmptyEntries)), context.Response);
        }
        catch (Exception)
        {
            // The client has disconnected or sent an invalid request, or the server is closing. This must not affect other connections.
            context.Abort();
        }
    }

    void IHttpApplication<HttpContext>.DisposeContext(HttpContext context, Exception? exception)
    {
    }

    protected virtual async Task Answer(string path, HttpResponse response)
    {
        string file = Path.GetFullPath(Path.Combine(root, path));
        if (!file.StartsWith(root, StringComparison.Ordinal) || !File.Exists(file))
        {
            response.StatusCode = StatusCodes.Status404NotFound;
            return;
        }

        await using var content = File.OpenRead(file);
        response.ContentLength = content.Length;
        await response.StartAsync();
        // The body writer notices a disconnect at once. The body stream would read the rest of the file first.
        await content.CopyToAsync(response.BodyWriter, response.HttpContext.RequestAborted);
    }
}

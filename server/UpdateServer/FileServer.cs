using System.Net;

namespace UpdateServer;

/// <summary>Gives out the files of one folder by HTTP, and nothing beside it.</summary>
public class FileServer : IDisposable
{
    private readonly HttpListener listener = new();
    private readonly string root;

    public FileServer(string folder, int port)
    {
        root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder)) + Path.DirectorySeparatorChar;
        Address = $"http://127.0.0.1:{port}/";
        // Any name by which the machine is reached.
        listener.Prefixes.Add($"http://*:{port}/");
        try
        {
            listener.Start();
        }
        catch (HttpListenerException exception)
        {
            throw new IOException($"Port {port} can't be used: {exception.Message}.", exception);
        }
    }

    public string Address { get; }

    /// <summary>Answers until the server is disposed.</summary>
    public async Task Run()
    {
        while (listener.IsListening)
        {
            try
            {
                _ = Serve(await listener.GetContextAsync());
            }
            catch (Exception exception) when (exception is HttpListenerException or ObjectDisposedException)
            {
                return;
            }
        }
    }

    public void Dispose()
    {
        listener.Close();
        GC.SuppressFinalize(this);
    }

    /// <summary>Answers one request. Clients ask for some paths with doubled slashes, and for all with a query.</summary>
    protected virtual async Task Answer(string path, HttpListenerResponse response)
    {
        string file = Path.GetFullPath(Path.Combine(root, path));
        if (!file.StartsWith(root, StringComparison.Ordinal) || !File.Exists(file))
        {
            response.StatusCode = 404;
            return;
        }

        await using var content = File.OpenRead(file);
        response.ContentLength64 = content.Length;
        await content.CopyToAsync(response.OutputStream);
    }

    private async Task Serve(HttpListenerContext context)
    {
        // The library would wait for a body that never comes, and keep others from being heard.
        if (context.Request.HasEntityBody)
        {
            context.Response.Abort();
            return;
        }

        string path = string.Join('/', Uri.UnescapeDataString(context.Request.Url!.AbsolutePath).Split('/', StringSplitOptions.RemoveEmptyEntries));
        try
        {
            await Answer(path, context.Response);
            context.Response.Close();
        }
        catch (Exception)
        {
            // The client has gone or asked for nonsense, or the server ends; the others don't mind.
            context.Response.Abort();
        }
    }
}

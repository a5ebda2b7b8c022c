using System.Net;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Nimbrel.Local;
using UpdateServer;

namespace GameServer;

/// <summary>
/// Stores voice recordings in memory and serves them by id over HTTP. When the memory limit is reached, the oldest ones are deleted.
/// </summary>
internal sealed class VoiceStorage : IDisposable
{
    private readonly Limits limits;
    private readonly WebApplication listener;
    private readonly Lock access = new();
    private readonly OrderedDictionary<string, byte[]> recordings = [];
    private readonly Dictionary<IPAddress, RateLimiter> rateLimiters = [];
    private long size;

    /// <summary>Starts the HTTP server.</summary>
    /// <param name="port">The first port to try. It should be the same after each restart, since packages of the game contain the address.</param>
    public VoiceStorage(IPAddress address, int port, Limits limits)
    {
        this.limits = limits;
        listener = Listen(address, ref port);
        Address = $"http://{(address.Equals(IPAddress.Any) ? IPAddress.Loopback : address)}:{port}/";
    }

    /// <summary>The URL to which clients upload recordings, and below which they download them by id.</summary>
    public string Address { get; }

    /// <summary>Returns the length of a recording in seconds, or 0 if there is none with this id.</summary>
    public float LengthOf(string id)
    {
        lock (access) return recordings.TryGetValue(id, out byte[]? file) ? VoiceFile.LengthOf(file) : 0;
    }

    /// <summary>Stops the HTTP server at once, without waiting for pending requests.</summary>
    public void Dispose()
    {
        listener.StopAsync(new CancellationToken(canceled: true)).Wait();
        ((IDisposable)listener).Dispose();
    }

    private WebApplication Listen(IPAddress address, ref int port)
    {
        for (int last = port + limits.RecordingPorts - 1; ; port++)
        {
            int tried = port;
            var builder = WebApplication.CreateEmptyBuilder(new());
            builder.WebHost.UseKestrelCore().ConfigureKestrel(options =>
            {
                options.Listen(address, tried);
                options.Limits.MaxRequestBodySize = limits.MaxRecordingLength;
            }).ConfigureServices(services => services.AddSingleton<IConnectionListenerFactory>(new ConnectionLimiter(limits.MaxConnections + 1, limits.MaxPerAddress) { KeepsOneFree = true }));
            var listener = builder.Build();
            listener.Run(Serve);
            try
            {
                listener.Start();
                return listener;
            }
            catch (IOException) when (port < last)
            {
                ((IDisposable)listener).Dispose();
            }
        }
    }

    private async Task Serve(HttpContext context)
    {
        byte[]? answer = HttpMethods.IsPost(context.Request.Method) ? await ReceiveUpload(context) : Find(context.Request.Path.Value![1..]);
        if (answer is null) context.Response.StatusCode = StatusCodes.Status404NotFound;
        else await context.Response.Body.WriteAsync(answer);
    }

    private byte[]? Find(string id)
    {
        lock (access) return recordings.GetValueOrDefault(id);
    }

    /// <summary>Stores an uploaded recording and returns its id as ASCII text; null if it is invalid, too long, or exceeds the rate limit.</summary>
    private async Task<byte[]?> ReceiveUpload(HttpContext context)
    {
        if (context.Request.ContentLength is not > 0 || context.Request.ContentLength > limits.MaxRecordingLength) return null;
        // Memory and rate limit are only used for data that has really arrived, not for an announced length.
        using var received = new MemoryStream();
        await context.Request.Body.CopyToAsync(received, context.RequestAborted);
        byte[] file = received.ToArray();
        if (!VoiceFile.IsSound(file) || !TryTakeUpload(context.Connection.RemoteIpAddress!)) return null;
        string id = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        lock (access)
        {
            recordings.Add(id, file);
            for (size += file.Length; size > limits.MaxRecordingStorage; recordings.RemoveAt(0)) size -= recordings.GetAt(0).Value.Length;
        }

        return Encoding.ASCII.GetBytes(id);
    }

    private bool TryTakeUpload(IPAddress address)
    {
        lock (access)
        {
            // Bounds the memory for addresses.
            if (rateLimiters.Count > 1000) rateLimiters.Clear();
            if (!rateLimiters.TryGetValue(address, out var allowance)) allowance = new RateLimiter(limits.RecordingsPerMinute / 60.0, seconds: 60);
            bool may = allowance.TryTake(1);
            rateLimiters[address] = allowance;
            return may;
        }
    }
}

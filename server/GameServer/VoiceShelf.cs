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

/// <summary>Keeps what players have said, and gives it to whoever knows its id. When there is no room left, the oldest goes.</summary>
internal sealed class VoiceShelf : IDisposable
{
    private readonly Limits limits;
    private readonly WebApplication listener;
    private readonly Lock access = new();
    private readonly OrderedDictionary<string, byte[]> recordings = [];
    private readonly Dictionary<IPAddress, Allowance> allowances = [];
    private long size;

    /// <param name="port">The first that it tries. A server that begins anew at its old place finds this one free again, too.</param>
    public VoiceShelf(IPAddress address, int port, Limits limits)
    {
        this.limits = limits;
        listener = Listen(address, ref port);
        Address = $"http://{(address.Equals(IPAddress.Any) ? IPAddress.Loopback : address)}:{port}/";
    }

    /// <summary>Where games find it.</summary>
    public string Address { get; }

    /// <summary>How long a recording is, in seconds; 0 when there is none of that id.</summary>
    public float LengthOf(string id)
    {
        lock (access) return recordings.TryGetValue(id, out byte[]? file) ? VoiceFile.LengthOf(file) : 0;
    }

    /// <summary>Waits for nobody who still sends.</summary>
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
                options.Limits.MaxRequestBodySize = limits.LongestRecording;
            }).ConfigureServices(services => services.AddSingleton<IConnectionListenerFactory>(new ConnectionLimiter(limits.MostConnections + 1, limits.MostFromAddress) { KeepsOneFree = true }));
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
        byte[]? answer = HttpMethods.IsPost(context.Request.Method) ? await Take(context) : Find(context.Request.Path.Value![1..]);
        if (answer is null) context.Response.StatusCode = StatusCodes.Status404NotFound;
        else await context.Response.Body.WriteAsync(answer);
    }

    private byte[]? Find(string id)
    {
        lock (access) return recordings.GetValueOrDefault(id);
    }

    /// <summary>Takes a recording and gives its id; nothing when it is none, or comes from somebody who says too much.</summary>
    private async Task<byte[]?> Take(HttpContext context)
    {
        if (context.Request.ContentLength is not > 0 || context.Request.ContentLength > limits.LongestRecording) return null;
        // Who announces something and never sends it takes no memory, and nobody's turn at the same address.
        using var received = new MemoryStream();
        await context.Request.Body.CopyToAsync(received, context.RequestAborted);
        byte[] file = received.ToArray();
        if (!VoiceFile.IsSound(file) || !MaySpeak(context.Connection.RemoteIpAddress!)) return null;
        string id = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        lock (access)
        {
            recordings.Add(id, file);
            for (size += file.Length; size > limits.AllRecordings; recordings.RemoveAt(0)) size -= recordings.GetAt(0).Value.Length;
        }

        return Encoding.ASCII.GetBytes(id);
    }

    private bool MaySpeak(IPAddress address)
    {
        lock (access)
        {
            // Nobody fills the memory with addresses either.
            if (allowances.Count > 1000) allowances.Clear();
            if (!allowances.TryGetValue(address, out var allowance)) allowance = new Allowance(limits.RecordingsPerMinute / 60.0, seconds: 60);
            bool may = allowance.TryTake(1);
            allowances[address] = allowance;
            return may;
        }
    }
}

using System.Net;
using System.Security.Cryptography;
using System.Text;
using Nimbrel.Local;

namespace GameServer;

/// <summary>Keeps what players have said, and gives it to whoever knows its id. When there is no room left, the oldest goes.</summary>
internal sealed class VoiceShelf : IDisposable
{
    private const int MostBytes = 64 << 20;

    /// <summary>From one address.</summary>
    private const int MostInMinute = 20;

    private const int LongestFile = 1 << 20;

    private const int MostPorts = 50;

    private readonly HttpListener listener;
    private readonly Lock access = new();
    private readonly OrderedDictionary<string, byte[]> recordings = [];
    private readonly Dictionary<IPAddress, Allowance> allowances = [];
    private long size;

    /// <param name="port">The first that it tries. A server that begins anew at its old place finds this one free again, too.</param>
    public VoiceShelf(IPAddress address, int port)
    {
        listener = Listen(address, ref port);
        Address = $"http://{(address.Equals(IPAddress.Any) ? IPAddress.Loopback : address)}:{port}/";
        _ = Run();
    }

    /// <summary>Where games find it.</summary>
    public string Address { get; }

    /// <summary>How long a recording is, in seconds; 0 when there is none of that id.</summary>
    public float LengthOf(string id)
    {
        lock (access) return recordings.TryGetValue(id, out byte[]? file) ? VoiceFile.LengthOf(file) : 0;
    }

    public void Dispose() => listener.Close();

    private static HttpListener Listen(IPAddress address, ref int port)
    {
        for (int last = port + MostPorts; ; port++)
        {
            var listener = new HttpListener { Prefixes = { $"http://{(address.Equals(IPAddress.Any) ? "*" : address)}:{port}/" } };
            try
            {
                listener.Start();
                return listener;
            }
            catch (HttpListenerException) when (port < last)
            {
            }
        }
    }

    private async Task Run()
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

    private async Task Serve(HttpListenerContext context)
    {
        try
        {
            byte[]? answer = context.Request.HttpMethod == "POST" ? await Take(context.Request) : Find(context.Request.Url!.AbsolutePath[1..]);
            if (answer is null) context.Response.StatusCode = 404;
            else await context.Response.OutputStream.WriteAsync(answer);
            context.Response.Close();
        }
        catch (Exception)
        {
            // The game has gone, or asks for nonsense. The others don't mind.
            context.Response.Abort();
        }
    }

    private byte[]? Find(string id)
    {
        lock (access) return recordings.GetValueOrDefault(id);
    }

    /// <summary>Takes a recording and gives its id; nothing when it is none, or comes from somebody who says too much.</summary>
    private async Task<byte[]?> Take(HttpListenerRequest request)
    {
        if (request.ContentLength64 is <= 0 or > LongestFile || !MaySpeak(request.RemoteEndPoint.Address)) return null;
        byte[] file = new byte[request.ContentLength64];
        await request.InputStream.ReadExactlyAsync(file);
        if (!VoiceFile.IsSound(file)) return null;
        string id = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        lock (access)
        {
            recordings.Add(id, file);
            for (size += file.Length; size > MostBytes; recordings.RemoveAt(0)) size -= recordings.GetAt(0).Value.Length;
        }

        return Encoding.ASCII.GetBytes(id);
    }

    private bool MaySpeak(IPAddress address)
    {
        lock (access)
        {
            // Nobody fills the memory with addresses either.
            if (allowances.Count > 1000) allowances.Clear();
            if (!allowances.TryGetValue(address, out var allowance)) allowance = new Allowance(MostInMinute / 60.0, seconds: 60);
            bool may = allowance.TryTake(1);
            allowances[address] = allowance;
            return may;
        }
    }
}

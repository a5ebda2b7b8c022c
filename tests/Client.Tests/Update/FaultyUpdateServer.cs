/*
 * Serves a folder like the update server it derives from, but records the requests and can answer
 * a chosen one wrongly, slowly or only in part. A test stores a fault under the end of a path; the
 * next matching request takes it out and suffers it, and later ones get the real file. Requests
 * may overlap, hence the concurrent collections and the interlocked counter.
 */
using System.Collections.Concurrent;
using Microsoft.AspNetCore.Http;
using UpdateServer;

namespace Client.Tests.Update;

/// <summary>An update server that fails on demand.</summary>
public sealed class FaultyUpdateServer : FileServer
{
    private int inFlight;

    public FaultyUpdateServer(string folder) : base(folder, FreePort.Find())
    {
    }

    public enum Fault
    {
        None,
        Missing,
        Nonsense,
        Stall,
        Slow,
        Late,
    }

    /// <summary>The faults to cause, by the end of the requested path. Each one occurs once.</summary>
    public ConcurrentDictionary<string, Fault> Faults { get; } = [];

    public ConcurrentBag<string> Requests { get; } = [];

    public int MaxInFlight { get; private set; }

    protected override async Task Answer(string path, HttpResponse response)
    {
        Requests.Add(path);
        MaxInFlight = Math.Max(MaxInFlight, Interlocked.Increment(ref inFlight));
        try
        {
            string? end = Faults.Keys.FirstOrDefault(path.EndsWith);
            Fault fault = Fault.None;
            // If a parallel request took the fault first, TryRemove gives the default, None, and
            // this one is answered normally.
            if (end is not null) Faults.TryRemove(end, out fault);
            await Answer(fault, path, response);
        }
        finally
        {
            Interlocked.Decrement(ref inFlight);
        }
    }

    private async Task Answer(Fault fault, string path, HttpResponse response)
    {
        if (fault == Fault.Missing) response.StatusCode = 404;
        else if (fault == Fault.Nonsense) await response.WriteAsync("<html>");
        else if (fault == Fault.Stall)
        {
            // Promises 1000 bytes but sends four, flushed so that they leave before the wait.
            response.ContentLength = 1000;
            await response.WriteAsync("half");
            await response.Body.FlushAsync();
            await Task.Delay(4000);
        }
        else
        {
            await Task.Delay(fault switch { Fault.Slow => 300, Fault.Late => 3000, _ => 0 });
            await base.Answer(path, response);
        }
    }
}

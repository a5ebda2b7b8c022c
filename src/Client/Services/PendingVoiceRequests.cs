namespace KX.Manager;

/// <summary>The callbacks of pending requests to the voice kit. An answer belongs to the oldest pending request of its name.</summary>
internal sealed class PendingVoiceRequests<T> where T : Delegate
{
    private readonly Dictionary<string, Queue<T?>> waiting = [];

    /// <summary>Adds the callback of a request that the kit has accepted.</summary>
    /// <param name="name">Identifies the request in the kit's answer, such as the name of the recording.</param>
    /// <param name="callback">Null when the caller needs no answer. The request is queued all the same, since the kit will answer it.</param>
    public void Add(string name, T? callback)
    {
        if (!waiting.TryGetValue(name, out var line)) waiting[name] = line = [];
        line.Enqueue(callback);
    }

    public T? Next(string name)
    {
        if (!waiting.TryGetValue(name, out var line)) return null;
        var next = line.Dequeue();
        if (line.Count == 0) waiting.Remove(name);
        return next;
    }

    public void Clear() => waiting.Clear();
}

namespace KX.Manager;

/// <summary>Who waits for an answer of the voice kit. It answers each question once, so of those who asked the same the first is the next.</summary>
internal sealed class PendingVoiceRequests<T> where T : Delegate
{
    private readonly Dictionary<string, Queue<T?>> waiting = [];

    /// <param name="callback">Null when nobody wants to hear it: the answer comes all the same.</param>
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

using System.Collections;

namespace Framework;

/// <summary>Waits for several things at once.</summary>
public sealed class WaitAll(IEnumerator[] requests) : IEnumerator
{
    public object? Current => null;

    internal IEnumerator[] Requests => requests;

    public bool MoveNext()
    {
        // All are asked each time: a routine among them goes on by being asked.
        bool anyGoesOn = false;
        foreach (var request in requests) anyGoesOn |= request.MoveNext();
        return anyGoesOn;
    }

    public void Reset()
    {
    }
}

using System.Collections;

namespace Framework;

/// <summary>Waits until several requests or routines are done.</summary>
public sealed class WaitAll(IEnumerator[] requests) : IEnumerator
{
    public object? Current => null;

    internal IEnumerator[] Requests => requests;

    public bool MoveNext()
    {
        // No short circuit: a routine among them only advances when MoveNext is called.
        bool anyGoesOn = false;
        foreach (var request in requests) anyGoesOn |= request.MoveNext();
        return anyGoesOn;
    }

    public void Reset()
    {
    }
}

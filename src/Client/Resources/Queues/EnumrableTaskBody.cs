using System.Collections;

namespace KX.Game;

/// <summary>A queued task that runs a routine, one step per frame. It ignores the waits that the routine yields.</summary>
public class EnumrableTaskBody(IEnumerator? enumerator) : TaskBody
{
    public override bool Update() => enumerator is null || !enumerator.MoveNext();
}

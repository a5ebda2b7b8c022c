using System.Collections;

namespace KX.Game;

/// <summary>A queued task that runs a routine, one step per frame, whatever it yields.</summary>
public class EnumrableTaskBody(IEnumerator? enumerator) : TaskBody
{
    public override bool Update() => enumerator is null || !enumerator.MoveNext();
}

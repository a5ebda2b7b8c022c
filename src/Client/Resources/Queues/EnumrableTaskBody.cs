using System.Collections;

namespace KX.Game;

/// <summary>Takes one step of a routine in each frame, whatever that yields.</summary>
public class EnumrableTaskBody(IEnumerator? enumerator) : TaskBody
{
    public override bool Update() => enumerator is null || !enumerator.MoveNext();
}

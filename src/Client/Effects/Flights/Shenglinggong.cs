namespace KX.Game;

/// <summary>A volley whose pieces move by themselves: it puts them where they begin.</summary>
[Exposed]
public class Shenglinggong : EffectSelfMoveBase
{
    [Exposed] public List<Transform> objs = [];

    public override void OnAwake() => type = 2;

    public override void OnSelfEnable()
    {
        base.OnSelfEnable();
        if (effectTra) effectTra.LocalPosition = isOpenSetStartOffset ? startOffset : default;
    }

    public override void OnSelfDisable()
    {
        base.OnSelfDisable();
        foreach (var piece in objs)
            if (piece) piece.LocalPosition = default;
    }
}

namespace KX.Game;

/// <summary>A volley of projectiles that move by themselves. This component only resets their positions.</summary>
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

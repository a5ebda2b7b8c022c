namespace KX.Game;

/// <summary>A volley of projectiles that other components move. This one resets their positions for the next use.</summary>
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

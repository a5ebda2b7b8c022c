namespace KX.Game;

/// <summary>Puts a piece at another distance each time.</summary>
public class EffectAlterOffset : Behaviour
{
    public Transform? effectTra;
    public float forwardOffsetMin;
    public float forwardOffsetMax;

    protected override void OnEnable()
    {
        if (effectTra) effectTra.LocalPosition = effectTra.LocalPosition with { Z = SharedRandom.Range(forwardOffsetMin, forwardOffsetMax) };
    }
}

namespace KX.Game;

/// <summary>Places a part of an effect at a random distance each time it is enabled.</summary>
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

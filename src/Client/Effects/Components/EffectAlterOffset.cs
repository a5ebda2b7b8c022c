namespace KX.Game;

/// <summary>Moves a part of an effect to a random distance ahead of its parent each time it is enabled.</summary>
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

namespace KX.Game;

/// <summary>Says whether some effect needs the main camera's picture as it was before all effects.</summary>
public class GlobalImageEffectFrameWork : Behaviour
{
    public static GlobalImageEffectFrameWork? Instance { get; private set; }

    [Runtime] public bool renderToTexute;

    protected override void OnAdded() => Instance = this;

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null;
    }
}

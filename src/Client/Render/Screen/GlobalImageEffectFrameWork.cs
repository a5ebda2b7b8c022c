namespace KX.Game;

/// <summary>Holds whether an effect needs a copy of the main camera's image from before all image effects.</summary>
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

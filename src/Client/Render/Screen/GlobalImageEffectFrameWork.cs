namespace KX.Game;

/// <summary>Stores whether an effect requests a copy of the main camera's image, which <see cref="CustomRenderTarget"/> makes.</summary>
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

namespace KX.Game;

/// <summary>Holds the request of an effect for a copy of the main camera's image, which <see cref="CustomRenderTarget"/> keeps.</summary>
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

namespace KX.Game;

/// <summary>Stores whether an effect requests a copy of the main camera's image, which <see cref="CustomRenderTarget"/> makes.</summary>
public class GlobalImageEffectFrameWork : Behaviour
{
    private readonly HashSet<Behaviour> requesters = [];

    public static GlobalImageEffectFrameWork? Instance { get; private set; }

    [Runtime] public bool renderToTexute;

    /// <summary>Requests the copy for an effect, or withdraws the request. The image is copied while any effect requests it.</summary>
    internal void RequestCopy(Behaviour effect, bool isWanted)
    {
        if (isWanted) requesters.Add(effect);
        else requesters.Remove(effect);
        renderToTexute = requesters.Count > 0;
    }

    protected override void OnAdded() => Instance = this;

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null;
    }
}

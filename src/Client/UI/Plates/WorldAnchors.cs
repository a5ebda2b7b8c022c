namespace KX.Manager;

/// <summary>Something on the screen that stands over a place in the world.</summary>
internal interface IWorldAnchored
{
    /// <param name="toInterface">Takes a place in the world to the root canvas, before the division by w.</param>
    void Place(in Matrix4x4 toInterface);
}

/// <summary>Places all that stands over the world, once a frame: when the camera has moved and clips have written, or it would tremble.</summary>
[FrameOrder(100)]
internal sealed class WorldAnchors : Behaviour
{
    private static readonly List<IWorldAnchored> pins = [];

    public static void Add(IWorldAnchored pin) => pins.Add(pin);

    public static void Remove(IWorldAnchored pin) => pins.Remove(pin);

    protected override void OnLateFrame()
    {
        var toInterface = GetComponent<UIManager>()!.FollowWorld();
        // One that ends takes itself out.
        for (int i = pins.Count - 1; i >= 0; i--) pins[i].Place(toInterface);
    }
}

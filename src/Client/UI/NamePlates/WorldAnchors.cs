namespace KX.Manager;

/// <summary>An interface element that follows a position in the world, or a group of such elements.</summary>
internal interface IWorldAnchored
{
    /// <summary>Moves each element to the point of the screen at which its world position is seen.</summary>
    /// <param name="toInterface">The current <see cref="UIManager.World2UI"/>.</param>
    void Place(in Matrix4x4 toInterface);
}

/// <summary>
/// Places all <see cref="IWorldAnchored"/> elements once a frame. Runs after the camera and the animation clips, so that the elements don't
/// lag behind them.
/// </summary>
[FrameOrder(100)]
internal sealed class WorldAnchors : Behaviour
{
    private static readonly List<IWorldAnchored> anchoredElements = [];

    public static void Add(IWorldAnchored element) => anchoredElements.Add(element);

    public static void Remove(IWorldAnchored element) => anchoredElements.Remove(element);

    protected override void OnLateFrame()
    {
        var toInterface = GetComponent<UIManager>()!.UpdateWorldToInterface();
        // Backwards, since an element may remove itself in between.
        for (int i = anchoredElements.Count - 1; i >= 0; i--) anchoredElements[i].Place(toInterface);
    }
}

using KX.Manager;

namespace KX;

/// <summary>Hides optional objects of the title scene at lower quality levels.</summary>
[Exposed]
public sealed class LoginSceneQuality : Behaviour
{
    public GameObject? reflectCamera;
    public GameObject? plane;
    public GameObject? shadowMappingCamera;
    public GameObject? particleRoot;

    /// <summary>Objects that are hidden at the low quality level and below.</summary>
    public GameObject?[] lowHideGoList = [];

    /// <summary>Objects that are hidden at the medium quality level, but not below it.</summary>
    public GameObject?[] middleGoList = [];

    [Exposed] public static LoginSceneQuality? loginSceneQuality { get; private set; }

    /// <summary>
    /// Hides the optional objects that are too expensive for a quality level. Those of <see cref="middleGoList"/> and <see cref="lowHideGoList"/>
    /// are not shown again by a later call.
    /// </summary>
    /// <param name="level">A constant of <see cref="RenderQuality"/>.</param>
    [Exposed]
    public void SetQuality(int level)
    {
        foreach (var thing in (ReadOnlySpan<GameObject?>)[reflectCamera, particleRoot, plane]) thing.OrNull()?.SetActive(level < RenderQuality.Low);
        foreach (var thing in level >= RenderQuality.Low ? lowHideGoList : level == RenderQuality.Middle ? middleGoList : []) thing.OrNull()?.SetActive(false);
    }

    protected override void OnAdded() => loginSceneQuality = this;

    protected override void OnFirstFrame() => SetQuality(RenderQuality.GlobalQualityLevel);

    protected override void OnDestroy()
    {
        if (ReferenceEquals(loginSceneQuality, this)) loginSceneQuality = null;
    }
}

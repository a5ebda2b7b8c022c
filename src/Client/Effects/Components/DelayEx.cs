namespace KX.Game;

/// <summary>Hides a part of an effect until a delay is over, each time it is enabled.</summary>
public class DelayEx : Behaviour
{
    public float delayTime = 1;

    /// <summary>The part of the effect that is hidden until the delay is over; by default the first child.</summary>
    public GameObject? hold;

    private float time;
    private bool isShown;

    protected override void OnEnable()
    {
        if (!hold && Transform.ChildCount > 0) hold = Transform.GetChild(0).GameObject;
        (time, isShown) = (0, false);
        hold.OrNull()?.SetActive(false);
    }

    protected override void OnFrame()
    {
        if (!hold || isShown) return;
        time += Time.DeltaTime;
        if (time < delayTime) return;
        isShown = true;
        hold.SetActive(true);
        if (hold.GetComponent<UVAnimation>() is { } running) running.Enabled = true;
    }

    protected override void OnDisable() => hold.OrNull()?.SetActive(false);
}

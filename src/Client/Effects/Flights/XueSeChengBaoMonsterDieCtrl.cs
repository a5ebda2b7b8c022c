namespace KX.Game;

/// <summary>Throws a defeated creature off the side of its arena: first sideways, then down.</summary>
[Exposed]
public class XueSeChengBaoMonsterDieCtrl : Behaviour
{
    /// <summary>Creatures at this x coordinate or beyond fly to the right, others to the left.</summary>
    [Exposed] public float rightMark = 14.5f;

    /// <summary>The x coordinate in the world to which a creature is thrown if it flies to the right.</summary>
    [Exposed] public float rightX = 17;
    [Exposed] public float leftX = 12;

    /// <summary>The x coordinate beyond which a creature that flies to the right starts to fall, that is, to move along the y axis.</summary>
    [Exposed] public float rightStartFlyY = 16;
    [Exposed] public float leftStartFlyY = 13;

    [Exposed] public float horizFlyTime = 0.2f;
    [Exposed] public float vertFlyTime = 1;

    /// <summary>The distance that a defeated creature falls, in metres.</summary>
    [Exposed] public float flyHeight = 15;

    /// <summary>Seconds from the start of the throw until <see cref="action"/> is called; never if the fall ends earlier.</summary>
    [Exposed] public float actionTime;
    [Exposed, Runtime] public Action? action;
    [Exposed, Runtime] public bool isRight;

    private Vector3 startPos;
    private Vector3 startRot;
    private Vector3 pos;
    private Vector3 rot;
    private FadeClock horizFly;
    private FadeClock vertFly;
    private float curActionTime;
    private bool isOk;
    private bool isStartFlyY;
    private bool isOver;
    private bool isAction;

    /// <summary>Starts to throw the defeated creature off its arena, from its current position.</summary>
    [Exposed]
    public void SetFlyInfo()
    {
        (pos, rot) = (startPos, startRot) = (Transform.Position, Transform.EulerAngles);
        isRight = pos.X >= rightMark;
        horizFly.Begin();
        vertFly.Begin();
        curActionTime = 0;
        (isOk, isStartFlyY, isOver, isAction) = (true, false, false, false);
    }

    /// <summary>Stops the throw, and moves the creature back to where it started.</summary>
    [Exposed]
    public void Reset()
    {
        isOk = false;
        (Transform.Position, Transform.EulerAngles) = (startPos, startRot);
    }

    protected override void OnFrame()
    {
        if (!isOk || isOver) return;
        FlyAside();
        isStartFlyY |= isRight ? Transform.Position.X >= rightStartFlyY : Transform.Position.X <= leftStartFlyY;
        if (isStartFlyY) Fall();
        Transform.Position = pos with { Z = startPos.Z };
        Transform.EulerAngles = rot with { Z = 0 };
        Act();
    }

    protected override void OnDisable() => isOk = false;

    private void Act()
    {
        if (isAction) return;
        curActionTime += Time.DeltaTime;
        if (curActionTime < actionTime) return;
        isAction = true;
        action?.Invoke();
    }

    private void FlyAside()
    {
        float progress = horizFly.Advance(0, horizFlyTime, Time.DeltaTime);
        pos.X = Mathx.Lerp(startPos.X, isRight ? rightX : leftX, progress);
        rot.Y = Mathx.Lerp(startRot.Y, isRight ? 90 : -90, progress);
    }

    private void Fall()
    {
        float progress = vertFly.Advance(0, vertFlyTime, Time.DeltaTime);
        isOver = progress >= 1;
        pos.Y = Mathx.Lerp(startPos.Y, startPos.Y - flyHeight, progress);
        rot.X = Mathx.Lerp(startRot.X, 180, progress);
    }
}

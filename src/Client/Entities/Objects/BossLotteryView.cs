using System.Globalization;
using Engine.Animation;
using KX.Core;

namespace KX.Game;

/// <summary>A lottery wheel that turns to one of its prizes, behind doors that open for it.</summary>
public class BossLotteryView : View
{
    public const string OPEN_DOOR_ANI = "open_door";
    public const string CLOSE_DOOR_ANI = "close_door";

    /// <summary>The lottery wheel, which turns about its own z axis.</summary>
    public Transform? rotateRoot;

    /// <summary>The parent of the doors in front of the lottery wheel.</summary>
    public Transform? doorRoot;

    /// <summary>Added to the angle of each turn of the wheel, in degrees. Must be a multiple of 360.</summary>
    public float minRotateAngle = 360;

    /// <summary>How long the wheel takes to turn to a prize, in seconds.</summary>
    public float rotateTime = 5;

    /// <summary>The number of prizes on the wheel.</summary>
    public int totalPos = 8;

    private readonly List<ClipPlayer> doors = [];
    private float rotateCurrentTime;
    private float rotateAngle;
    private float currentAngle;

    public int currentPos { get; private set; }

    public bool inRotate { get; private set; }

    public override string[] messages => ["BOSS_LOTTERY_ROTATE"];

    public override void OnMessage(IMessage message)
    {
        if (int.TryParse(Convert.ToString(message.body, CultureInfo.InvariantCulture), CultureInfo.InvariantCulture, out int endPos)) StartLottery(endPos);
    }

    protected override void OnFirstFrame()
    {
        doorRoot.OrNull()?.GameObject.GetComponentsInChildren(doors);
        foreach (var door in doors)
        {
            door.Play(OPEN_DOOR_ANI);
            door.Sample();
            door.Stop();
        }
    }

    /// <summary>Turns the wheel to a prize, counted from 0. If it shows that one already, it turns by whole revolutions.</summary>
    public void StartLottery(int endPos)
    {
        if (totalPos <= 0 || rotateTime <= 0) return;
        // A request during a turn continues from the end of that turn.
        if (inRotate) FinishTurn();
        int steps = currentPos - endPos + (currentPos <= endPos ? totalPos : 0);
        (rotateAngle, rotateCurrentTime, currentPos, inRotate) = (minRotateAngle + (steps * 360f / totalPos), 0, endPos, true);
        SetDoorStatus(open: true);
    }

    public void SetDoorStatus(bool open)
    {
        foreach (var door in doors) door.Play(open ? OPEN_DOOR_ANI : CLOSE_DOOR_ANI);
    }

    protected override void OnFrame()
    {
        if (!inRotate) return;
        rotateCurrentTime += Time.DeltaTime;
        if (rotateCurrentTime < rotateTime)
        {
            Turn(currentAngle + (rotateAngle * Ease(rotateCurrentTime / rotateTime)));
            return;
        }

        FinishTurn();
        SetDoorStatus(open: false);
    }

    private void FinishTurn()
    {
        currentAngle = (currentAngle + rotateAngle) % 360;
        inRotate = false;
        Turn(currentAngle);
    }

    /// <summary>Eases in and out: returns the fraction of the turn at a fraction of the time.</summary>
    private static float Ease(float time) => time < 0.5f ? 2 * time * time : 1 - (2 * (1 - time) * (1 - time));

    private void Turn(float angle)
    {
        if (rotateRoot) rotateRoot.LocalEulerAngles = new Vector3(0, 0, angle);
    }
}

using System.Globalization;
using Engine.Animation;
using KX.Core;

namespace KX.Game;

/// <summary>A wheel that turns to one of its prizes, behind doors that open for it.</summary>
public class BossLotteryView : View
{
    public const string OPEN_DOOR_ANI = "open_door";
    public const string CLOSE_DOOR_ANI = "close_door";

    /// <summary>The wheel, which turns about its own z axis, and what the doors stand below.</summary>
    public Transform? rotateRoot;
    public Transform? doorRoot;

    /// <summary>It turns at least so far, in degrees, and for so many seconds.</summary>
    public float minRotateAngle = 360;
    public float rotateTime = 5;

    /// <summary>So many prizes are on it.</summary>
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

    /// <summary>Turns on to a prize. One that it rests on already is a whole turn away.</summary>
    public void StartLottery(int endPos)
    {
        if (totalPos <= 0 || rotateTime <= 0) return;
        // Who asks again on the way has it go on from where that way ends.
        if (inRotate) Rest();
        int steps = currentPos - endPos + (currentPos <= endPos ? totalPos : 0);
        (rotateAngle, rotateCurrentTime, currentPos, inRotate) = (minRotateAngle + (steps * 360 / totalPos), 0, endPos, true);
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
            Turn(currentAngle + (rotateAngle * ShareAt(rotateCurrentTime / rotateTime)));
            return;
        }

        Rest();
        SetDoorStatus(open: false);
    }

    private void Rest()
    {
        currentAngle = (currentAngle + rotateAngle) % 360;
        inRotate = false;
        Turn(currentAngle);
    }

    /// <summary>It gets faster up to the middle, and slower from there on.</summary>
    private static float ShareAt(float time) => time < 0.5f ? 2 * time * time : 1 - (2 * (1 - time) * (1 - time));

    private void Turn(float angle)
    {
        if (rotateRoot) rotateRoot.LocalEulerAngles = new Vector3(0, 0, angle);
    }
}

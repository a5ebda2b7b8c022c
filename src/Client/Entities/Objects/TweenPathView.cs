using Engine.Animation;
using KX.Core;
using KX.Utility;

namespace KX.Game;

/// <summary>
/// Flies along a closed path. Its position depends only on the device's local time of day, so that players in one time zone see it at the same
/// place.
/// </summary>
public class TweenPathView : View
{
    /// <summary>The waypoints in world space. The last one is connected to the first.</summary>
    public Vector3[] pathNodes = [];

    /// <summary>In metres per second. Read once, at the start: later changes have no effect.</summary>
    public float speed = 1;

    /// <summary>How fast the object turns to its flight direction: the fraction of the remaining angle in a thirtieth of a second.</summary>
    public float lerpSpeed = 0.03f;

    /// <summary>The time at which the object passes each waypoint, in seconds since the first one.</summary>
    private float[] timeList = [];
    private float totalTime;

    protected override void OnFirstFrame()
    {
        if (GetComponent<Animator>() is { } anim) anim.SetBool(AnimatorView.ANIM_MOVE, true);
        if (pathNodes.Length <= 1) GameLog.LogError("路点设置错误，至少需要一个路点");
        timeList = new float[pathNodes.Length];
        for (int i = 0; i < pathNodes.Length; i++)
        {
            timeList[i] = totalTime;
            totalTime += Vector3.Distance(pathNodes[i], Node(i + 1)) / speed;
        }

        if (Moves) Place(turns: 1);
        else if (pathNodes.Length > 0) Transform.Position = pathNodes[0];
    }

    protected override void OnFrame()
    {
        if (Moves) Place(Mathx.ShareOf(lerpSpeed, Time.DeltaTime));
    }

    private bool Moves => pathNodes.Length > 2 && float.IsFinite(totalTime) && totalTime > 0;

    private Vector3 Node(int index) => pathNodes[(index + pathNodes.Length) % pathNodes.Length];

    /// <summary>Moves the object to its position at the current time of day.</summary>
    /// <param name="turns">How far the object turns to its flight direction: a fraction of the remaining angle.</param>
    private void Place(float turns)
    {
        float clock = (float)(DateTime.Now.TimeOfDay.TotalSeconds % totalTime);
        int index = timeList.Length - 1;
        while (timeList[index] > clock) index--;
        float end = index + 1 < timeList.Length ? timeList[index + 1] : totalTime;
        float progress = end > timeList[index] ? (clock - timeList[index]) / (end - timeList[index]) : 0;
        Vector3 before = Node(index - 1), from = Node(index), to = Node(index + 1), after = Node(index + 2);

        // A cubic spline through all waypoints, whose tangents depend on the neighbours.
        Vector3 a = (to - before) / 2, b = before - (2.5f * from) + (2 * to) - (after / 2), c = ((after - before) / 2) + (1.5f * (from - to));
        Transform.Position = from + (progress * (a + (progress * (b + (progress * c)))));
        var ahead = a + (progress * ((2 * b) + (3 * progress * c)));
        if (ahead != default) Transform.Rotation = Quaternion.Slerp(Transform.Rotation, Mathx.LookRotation(ahead), turns);
    }
}

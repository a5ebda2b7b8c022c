using Engine.Animation;
using Engine.Maths;
using Engine.Rendering;
using Engine.UI.Tweens;

namespace KX.DevTools;

/// <summary>The playback speed of one clip player, as a factor.</summary>
[Record]
public sealed class AnimationConfig
{
    public ClipPlayer? animation;
    public float speed = 1;
}

/// <summary>Sets the playback speed of the default clips of all clip players below its object, once at the start.</summary>
public sealed class AnimationSpeedTest : Behaviour
{
    public float speed = 1;

    /// <summary>Individual speeds of clip players, instead of <see cref="speed"/>.</summary>
    public AnimationConfig[] animationConfigs = [];

    protected override void OnAdded()
    {
        var players = new List<ClipPlayer>();
        GetComponentsInChildren(players, includeInactive: true);
        foreach (var player in players) SetSpeed(player, speed);
        foreach (var config in animationConfigs)
            if (config.animation) SetSpeed(config.animation, config.speed);
    }

    private static void SetSpeed(ClipPlayer player, float speed)
    {
        if (player.DefaultClip && player.GetState(player.DefaultClip.Name) is { } state) state.Speed = speed;
        else Log.Info($"Gameobject {player.Name} has an anmation but no clip");
    }
}

/// <summary>Shakes and rotates its object, to test whether attached objects stay in place.</summary>
public sealed class StickObjectTest : Behaviour
{
    /// <summary>How far the object moves along each axis before it moves back, in metres.</summary>
    public Vector3 offset = Vector3.One;

    /// <summary>The speed at which the object moves to and fro, in m/s.</summary>
    public float OffsetSt = 0.1f;

    /// <summary>The maximum rotation to both sides around each axis, in degrees.</summary>
    public Vector3 rotation = new(0, 0, 10);

    /// <summary>The angular frequency of the rotation to and fro, in radians per second.</summary>
    public float RotateSt = 1;

    private Vector3 startPosition;
    private Quaternion startRotation;
    private int step;

    protected override void OnFirstFrame() => (startPosition, startRotation) = (Transform.LocalPosition, Transform.LocalRotation);

    protected override void OnFixedStep()
    {
        if ((++step & 1) == 0) return;
        float time = (float)Time.GameTime, swing = MathF.Sin(time * RotateSt);
        Transform.LocalPosition = startPosition + new Vector3(Shake(offset.X), Shake(offset.Y), Shake(offset.Z));
        var side = Mathx.Euler(rotation);
        Transform.LocalRotation = Quaternion.Slerp(startRotation, startRotation * (swing > 0 ? side : Quaternion.Inverse(side)), MathF.Abs(swing));

        float Shake(float reach) => reach == 0 ? 0 : Mathx.PingPong(OffsetSt * time, reach);
    }
}

/// <summary>Rotates its object continuously, once in 5 seconds, like an item in a shop.</summary>
public sealed class RotationTest : Behaviour
{
    /// <summary>Whether the object is a piece of equipment, which turns around its z axis instead of y.</summary>
    public bool isEquip;

    private RotationTween? tween;

    protected override void OnAdded()
    {
        tween = GameObject.GetOrAddComponent<RotationTween>();
        (tween.style, tween.duration, tween.ignoreAutoTween, tween.updateType) = (TweenStyle.Loop, 5, true, TweenClock.RealTime);
        (tween.from, tween.to, tween.rotateMode) = (Mathx.ToEuler(Transform.LocalRotation), isEquip ? new Vector3(0, 0, 360) : new Vector3(0, 360, 0), RotateMode.Full);
    }

    protected override void OnFirstFrame() => tween.OrNull()?.Play();
}

/// <summary>Sets <see cref="Count"/> to the number of bones of the first skinned mesh below its object.</summary>
public sealed class Test : Behaviour
{
    [Runtime] public int Count;

    protected override void OnFirstFrame() => Count = GetComponentInChildren<SkinnedMeshRenderer>().OrNull()?.Bones.Length ?? 0;
}

using Engine.Animation;
using Engine.Maths;
using Engine.Rendering;
using Engine.UI.Tweens;

namespace KX.DevTools;

/// <summary>How fast one player of clips plays.</summary>
[Record]
public sealed class AnimationConfig
{
    public ClipPlayer? animation;
    public float speed = 1;
}

/// <summary>Plays all clips below it faster or slower.</summary>
public sealed class AnimationSpeedTest : Behaviour
{
    public float speed = 1;

    /// <summary>Those that have a speed of their own.</summary>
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

/// <summary>Shakes and swings its object, to see whether what sticks to it stays on.</summary>
public sealed class StickObjectTest : Behaviour
{
    /// <summary>How far it goes each way, and how fast.</summary>
    public Vector3 offset = Vector3.One;
    public float OffsetSt = 0.1f;

    /// <summary>How far it swings to both sides, and how fast.</summary>
    public Vector3 rotation = new(0, 0, 10);
    public float RotateSt = 1;

    private Vector3 place;
    private Quaternion turn;
    private int step;

    protected override void OnFirstFrame() => (place, turn) = (Transform.LocalPosition, Transform.LocalRotation);

    protected override void OnFixedStep()
    {
        if ((++step & 1) == 0) return;
        float time = (float)Time.GameTime, swing = MathF.Sin(time * RotateSt);
        Transform.LocalPosition = place + new Vector3(Shake(offset.X), Shake(offset.Y), Shake(offset.Z));
        var side = Mathx.Euler(rotation);
        Transform.LocalRotation = Quaternion.Slerp(turn, turn * (swing > 0 ? side : Quaternion.Inverse(side)), MathF.Abs(swing));

        float Shake(float reach) => reach == 0 ? 0 : Mathx.PingPong(OffsetSt * time, reach);
    }
}

/// <summary>Turns its object round and round, as a thing in a shop.</summary>
public sealed class RotationTest : Behaviour
{
    /// <summary>Things to wear lie on their backs.</summary>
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

/// <summary>Counts the bones of the first figure below it.</summary>
public sealed class Test : Behaviour
{
    [Runtime] public int Count;

    protected override void OnFirstFrame() => Count = GetComponentInChildren<SkinnedMeshRenderer>().OrNull()?.Bones.Length ?? 0;
}

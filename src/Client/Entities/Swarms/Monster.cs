namespace KX.Entites;

/// <summary>A monster of a swarm.</summary>
internal sealed class Monster
{
    /// <summary>
    /// The distance in metres over which the slope of the ground is measured. That is expensive, so it is only repeated when the monster has moved as
    /// far.
    /// </summary>
    private const float SlopeDistance = 0.4f;

    /// <summary>The fraction of the remaining angle by which the monster tilts with the ground in a fixed step, so that it doesn't jolt at edges.</summary>
    private const float TiltFraction = 0.2f;

    public readonly GameObject obj;
    public readonly MonsterData data;

    /// <summary>The position and rotation of the model after the last fixed step, and before it.</summary>
    private (Vector3 Position, Quaternion Rotation) pose, lastPose;

    /// <summary>The up direction of the model, which follows the normal of the ground.</summary>
    private Vector3 up = Vector3.UnitY;

    /// <summary>The last measured normal of the ground, and the position of the monster at that time; null before the first measurement.</summary>
    private (Vector3 Normal, Vector3 Position)? slope;

    /// <summary>The animation that the last reaction to a hit has interrupted.</summary>
    private string interrupted = "";

    public Monster(GameObject obj, MonsterData data)
    {
        (this.obj, this.data) = (obj, data);
        // The spawn animation begins in the next fixed step. Until then, its first pose hides the monster.
        data.animator.Play("spawn");
        MoveToGround();
        lastPose = pose;
        PlaceModel(1);
    }

    public bool hitting { get; private set; }

    public bool died { get; private set; }

    /// <summary>Plays the reaction to a hit, during which the monster neither moves nor attacks.</summary>
    /// <param name="n">The last digit of the skill's id, which selects the animation: 0 a strong one, 1 to 6 a weak one, 7 to 9 a medium one.</param>
    public void Hit(int n)
    {
        if (!hitting) interrupted = data.animator.Playing;
        hitting = true;
        Play("hit", n);
    }

    public void Die(int n)
    {
        died = true;
        data.animator.shadow.OrNull()?.SetActive(false);
        Play("die", n);
    }

    /// <summary>Turns towards a position, by a fraction of the remaining angle.</summary>
    public void LookAt(Vector3 target, float fraction)
    {
        var way = target - data.place;
        float missing = Mathx.DeltaAngle(data.yaw, MathF.Atan2(way.X, way.Z) * Mathx.RadiansToDegrees);
        data.Face(data.yaw + (missing * fraction));
    }

    /// <summary>Begins a fixed step, from whose start <see cref="PlaceModel"/> interpolates.</summary>
    public void BeginStep() => lastPose = pose;

    /// <summary>Moves the monster to the height of the ground, and tilts it with the ground.</summary>
    public void MoveToGround()
    {
        if (MapCfgMgr.current.OrNull() is { } map)
        {
            data.place.Y = map.GetHeight(data.place.X, data.place.Y, data.place.Z);
            if (slope is not { } last || Vector3.Distance(data.place, last.Position) > SlopeDistance) slope = last = (MeasureNormal(map), data.place);
            up = Vector3.Normalize(Vector3.Lerp(up, last.Normal, TiltFraction));
        }

        pose = (data.place, Mathx.FromToRotation(Vector3.UnitY, up) * Mathx.AngleAxis(data.yaw, Vector3.UnitY));
    }

    /// <summary>Applies the monster's position and rotation to its model, interpolated between the start and the end of the last fixed step.</summary>
    /// <param name="fraction">0 for the start of the step, 1 for its end.</param>
    public void PlaceModel(float fraction) =>
        obj.Transform.SetPositionAndRotation(Vector3.Lerp(lastPose.Position, pose.Position, fraction), Quaternion.Lerp(lastPose.Rotation, pose.Rotation, fraction));

    private Vector3 MeasureNormal(MapCfgMgr map) =>
        Vector3.Normalize(Vector3.UnitY - (data.Forward * SlopeTowards(map, data.Forward)) - (data.Right * SlopeTowards(map, data.Right)));

    /// <summary>Returns the slope of the ground in a horizontal direction: 1 rises by 45°, which is the limit, since there may be a wall.</summary>
    private float SlopeTowards(MapCfgMgr map, Vector3 direction)
    {
        var at = data.place + (direction * SlopeDistance);
        return Math.Clamp((map.GetHeight(at.X, at.Y, at.Z) - data.place.Y) / SlopeDistance, -1, 1);
    }

    private void Play(string what, int n)
    {
        if (KX.Core.HeroTransforms.Agent.OrNull() is { } hero) LookAt(hero.Position, 1);
        MoveToGround();
        data.animator.speed = data.attr.speed;
        data.animator.Play(n switch { 0 => $"{what}2", < 7 => what, _ => $"{what}1" });
        data.animator.OnAnimationFinished = Finished;
    }

    private void Finished(string name)
    {
        data.animator.OnAnimationFinished = null;
        if (died)
        {
            data.animator.speed = 0;
            return;
        }

        // The behaviour tree continues its action, and expects that action's animation. An attack isn't repeated.
        data.animator.Play(MAnimator.loop(interrupted) ? interrupted : "idle3");
        hitting = false;
    }
}

namespace KX.Entites;

/// <summary>A monster of a swarm.</summary>
internal sealed class Monster
{
    public readonly GameObject obj;
    public readonly MonsterData data;

    /// <summary>The position and yaw at the beginning of the current fixed step.</summary>
    private Vector3 lastPlace;
    private float lastYaw;

    /// <summary>The animation that the last reaction to a hit has interrupted.</summary>
    private string interrupted = "";

    public Monster(GameObject obj, MonsterData data)
    {
        (this.obj, this.data) = (obj, data);
        // The spawn animation begins in the next fixed step. Until then, its first pose hides the monster.
        data.animator.Play("spawn");
        MoveToGround();
        BeginStep();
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

    /// <summary>Remembers the position and yaw from which <see cref="PlaceModel"/> interpolates.</summary>
    public void BeginStep() => (lastPlace, lastYaw) = (data.place, data.yaw);

    public void MoveToGround()
    {
        if (MapCfgMgr.current.OrNull() is { } map) data.place.Y = map.GetHeight(data.place.X, data.place.Y, data.place.Z);
    }

    /// <summary>Applies the monster's position and yaw to its model, interpolated between the last two fixed steps.</summary>
    /// <param name="fraction">0 for the last step but one, 1 for the last one.</param>
    public void PlaceModel(float fraction)
    {
        float yaw = lastYaw + ((data.yaw - lastYaw) * fraction);
        obj.Transform.SetPositionAndRotation(Vector3.Lerp(lastPlace, data.place, fraction), Mathx.AngleAxis(yaw, Vector3.UnitY));
    }

    private void Play(string what, int n)
    {
        if (KX.Core.HeroTransforms.Agent.OrNull() is { } hero) LookAt(hero.Position, 1);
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

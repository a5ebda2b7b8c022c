namespace KX.Entites;

/// <summary>A monster of a swarm.</summary>
internal sealed class Monster
{
    public readonly GameObject obj;
    public readonly MonsterData data;

    public Monster(GameObject obj, MonsterData data)
    {
        (this.obj, this.data) = (obj, data);
        PlaceModel();
    }

    public bool hitting { get; private set; }

    public bool died { get; private set; }

    /// <summary>Plays the reaction to a hit, during which the monster neither moves nor attacks.</summary>
    /// <param name="n">The last digit of the skill's id, which selects the animation: 0 a strong one, 1 to 6 a weak one, 7 to 9 a medium one.</param>
    public void Hit(int n)
    {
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

    /// <summary>Moves the monster to the height of the ground, and applies its position and yaw to its model.</summary>
    public void PlaceModel()
    {
        if (MapCfgMgr.current.OrNull() is { } map) data.place.Y = map.GetHeight(data.place.X, data.place.Y, data.place.Z);
        obj.Transform.SetPositionAndRotation(data.place, Mathx.AngleAxis(data.yaw, Vector3.UnitY));
    }

    private void Play(string what, int n)
    {
        if (KX.Core.HeroTransforms.Agent.OrNull() is { } hero) LookAt(hero.Position, 1);
        PlaceModel();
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

        data.animator.Play("idle3");
        hitting = false;
    }
}

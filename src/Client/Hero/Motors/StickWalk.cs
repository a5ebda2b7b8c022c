using Engine.Physics;
using KX.Entites;
using KX.Utility;

namespace KX.Game;

/// <summary>Goes where the stick points, on the ground or over it on wings.</summary>
internal sealed class StickWalk(PlayerMotorView motor)
{
    /// <summary>Longer steps could lead through a wall.</summary>
    private const float LongestStep = 0.4f;

    /// <summary>Whoever steps down deeper than this falls.</summary>
    private const float DeepestStep = 0.8f;

    /// <summary>Covering less than this fraction of a step counts as standing still: the check ahead doesn't see every obstacle.</summary>
    private const float LeastProgress = 0.1f;

    /// <summary>Where there is so much room beside an edge, he goes round it.</summary>
    private const float RoomAside = 0.4f;

    /// <summary>How far he looks to both sides for that, in degrees.</summary>
    private static readonly float[] aside = [35, -35, 70, -70];

    private CharacterController? cc;

    /// <summary>Whether the stick has started the run animation. It may do so during a skill, too, which keeps the hero in its own state.</summary>
    private bool isRunning;

    /// <summary>One frame's step, if the scripts let him go and nothing is in the way.</summary>
    public void Update()
    {
        var hero = motor.Hero;
        if (motor.StickInputing() || motor.SpeedOffset != default)
        {
            if (hero.isFly) Glide(hero);
            else Walk(hero);
            return;
        }

        if (hero.StickMoving()) hero.ChangeState(ENTITY_STATE.IDLE);
        StopRunning(hero);
        if (hero.isFly) hero.StopFlyMove();
    }

    private void Walk(EntityMainPlayer hero)
    {
        if (!hero.CallLua<bool>("canStickMove") || !hero.ChangeState(ENTITY_STATE.STICK_MOVE))
        {
            StopRunning(hero);
            return;
        }

        motor.StopFaceTo();
        motor.CancelStart();
        hero.CallLua("startInputMove");
        // Something carries him on, and his legs stand still.
        hero.isSliding = !motor.StickInputing();
        hero.CallLua("setSliding", hero.isSliding);
        bool advances = Step(hero);
        isRunning = advances && !hero.isSliding;
        if (isRunning)
        {
            hero.StartMoveAnim();
            return;
        }

        hero.isSliding = true;
        hero.StopMove();
    }

    /// <summary>Ends the run animation that the stick has started, unless the hero follows a path by now.</summary>
    private void StopRunning(EntityMainPlayer hero)
    {
        if (isRunning && !hero.NaviAgentActive()) hero.StopMoveAnim();
        isRunning = false;
    }

    /// <summary>Keeps to the ground, like on foot. From higher up he sinks there.</summary>
    private void Glide(EntityMainPlayer hero)
    {
        if (!hero.CallLua<bool>("canStickFly"))
        {
            hero.StopFlyMove();
            return;
        }

        if (hero.getIsRunning()) hero.StopMoveAnim();
        if (!motor.StickInputing())
        {
            hero.StopFlyMove();
            hero.StopFlySound();
            return;
        }

        hero.StopMove();
        hero.isSliding = true;
        hero.StartFlyMove(default);
        hero.PlayFlySound();
        Step(hero);
    }

    /// <summary>Moves him as far as the way is free. False when he hardly gets anywhere.</summary>
    private bool Step(EntityMainPlayer hero)
    {
        var direction = motor.GetMoveForward(motor.stickPan);
        motor.LerpRotation(direction);
        float wanted = (direction * motor.speed).Length() * Time.DeltaTime;
        float distance = MathF.Min(wanted, LongestStep);
        float least = distance * LeastProgress;
        if (!MoveUtil.CheckCanMoveTo(hero, wanted, ref direction, ref distance) && !TryGoRound(hero, ref direction, ref distance)) return false;
        if (wanted - distance < 0.1f && !MoveUtil.CheckSlope(hero, direction)) return false;
        var place = motor.Transform.Position;
        var target = place + (Mathx.NormalizeOrZero(direction) * distance);
        hero.CheckFreeFall(target.X, target.Y, target.Z, DeepestStep);
        hero.CheckSwim(target);
        // Who falls or jumps has a height of his own.
        target.Y = hero.isFreeFall || hero.IsJumping() ? place.Y : hero.GetPositionHeight(target.X, target.Y, target.Z);
        if (hero.isFly) target.Y = MathF.Max(target.Y, place.Y - (motor.Flight.verticalFlyMax * Time.DeltaTime));
        if (!cc) cc = motor.GetComponent<CharacterController>();
        if (!cc) return false;
        cc.Move(target - place);
        var way = motor.Transform.Position - place;
        return (way with { Y = 0 }).Length() > least;
    }

    /// <summary>Whoever runs against a post or the corner of a wall passes it. Before a plain wall he stops.</summary>
    private static bool TryGoRound(EntityMainPlayer hero, ref Vector3 direction, ref float distance)
    {
        foreach (float angle in aside)
        {
            var way = Vector3.Transform(direction, Mathx.AngleAxis(angle, Vector3.UnitY));
            var wanted = way;
            float free = RoomAside;
            if (!MoveUtil.CheckCanMoveTo(hero, RoomAside, ref way, ref free) || free < RoomAside || way != wanted) continue;
            (direction, distance) = (way, distance * MathF.Cos(angle * Mathx.DegreesToRadians));
            return true;
        }

        return false;
    }
}

using Engine.Physics;
using KX.Entites;
using KX.Utility;

namespace KX.Game;

/// <summary>Moves the hero in the direction of the stick: on foot, or gliding over the ground.</summary>
internal sealed class StickWalk(PlayerMotorView motor)
{
    /// <summary>The longest step, in metres. A longer one could pass through a wall.</summary>
    private const float LongestStep = 0.4f;

    /// <summary>The maximum number of steps in a frame. A fast hero needs several when the frame rate is low.</summary>
    private const int MaxSteps = 4;

    /// <summary>The greatest step down, in metres. From a higher edge, the hero falls.</summary>
    private const float DeepestStep = 0.8f;

    /// <summary>A hero who covers less than this fraction of a step counts as blocked: the check ahead misses some obstacles.</summary>
    private const float MinProgress = 0.1f;

    /// <summary>The free distance that a detour around an obstacle needs, in metres.</summary>
    private const float DetourDistance = 0.4f;

    /// <summary>The directions in which the hero may go around an obstacle, in degrees from the direction of the stick.</summary>
    private static readonly float[] detourAngles = [35, -35, 70, -70];

    private CharacterController? cc;

    /// <summary>Whether the stick has started the run animation. The entity's state can't show that: it remains SKILL during a skill.</summary>
    private bool isRunning;

    /// <summary>Moves the hero for one frame by the stick, if the scripts allow it, or ends the movement when the stick is released.</summary>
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
        // Without input, something other than the player moves the hero, which then plays no running animation.
        hero.isSliding = !motor.StickInputing();
        hero.CallLua("setSliding", hero.isSliding);
        bool advances = Advance(hero);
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

    /// <summary>Moves the hero by the stick in <see cref="FlyMode.Normal"/>: over the ground, or sinking towards it from a greater height.</summary>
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
        Advance(hero);
    }

    /// <summary>Moves the hero in the direction of the stick, in as many steps as the distance needs. Returns false when the hero is blocked.</summary>
    private bool Advance(EntityMainPlayer hero)
    {
        int steps = Math.Clamp((int)MathF.Ceiling(motor.speed * Time.DeltaTime / LongestStep), 1, MaxSteps);
        float seconds = Time.DeltaTime / steps;
        int taken = 0;
        while (taken < steps && Step(hero, seconds)) taken++;
        return taken > 0;
    }

    /// <summary>
    /// Moves the hero by one step in the direction of the stick, along or around obstacles. Beyond an edge the hero starts to fall, in water to swim.
    /// Returns false when the hero is blocked.
    /// </summary>
    /// <param name="seconds">The part of the frame that the step takes.</param>
    private bool Step(EntityMainPlayer hero, float seconds)
    {
        var direction = motor.GetMoveForward(motor.stickPan);
        motor.LerpRotation(direction);
        float wanted = (direction * motor.speed).Length() * seconds;
        float distance = MathF.Min(wanted, LongestStep);
        float least = distance * MinProgress;
        if (!MoveUtil.CheckCanMoveTo(hero, wanted, ref direction, ref distance) && !TryGoAround(hero, ref direction, ref distance)) return false;
        if (wanted - distance < 0.1f && !MoveUtil.CheckSlope(hero, direction)) return false;
        var place = motor.Transform.Position;
        var target = place + (Mathx.NormalizeOrZero(direction) * distance);
        hero.CheckFreeFall(target.X, target.Y, target.Z, DeepestStep);
        hero.CheckSwim(target);
        // A fall or a jump sets the height itself.
        target.Y = hero.isFreeFall || hero.IsJumping() ? place.Y : hero.GetPositionHeight(target.X, target.Y, target.Z);
        if (hero.isFly) target.Y = MathF.Max(target.Y, place.Y - (motor.Flight.verticalFlyMax * seconds));
        if (!cc) cc = motor.GetComponent<CharacterController>();
        if (!cc) return false;
        cc.Move(target - place);
        var way = motor.Transform.Position - place;
        return (way with { Y = 0 }).Length() > least;
    }

    /// <summary>Turns a step aside, around a post or the corner of a wall. Returns false if no direction is free, as at a plain wall.</summary>
    private static bool TryGoAround(EntityMainPlayer hero, ref Vector3 direction, ref float distance)
    {
        foreach (float angle in detourAngles)
        {
            var way = Vector3.Transform(direction, Mathx.AngleAxis(angle, Vector3.UnitY));
            var wanted = way;
            float free = DetourDistance;
            if (!MoveUtil.CheckCanMoveTo(hero, DetourDistance, ref way, ref free) || free < DetourDistance || way != wanted) continue;
            (direction, distance) = (way, distance * MathF.Cos(angle * Mathx.DegreesToRadians));
            return true;
        }

        return false;
    }
}

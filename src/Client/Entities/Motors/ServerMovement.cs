using KX.Utility;

namespace KX.Entites;

/// <summary>Moves an entity to the positions that the server gives, and by the root motion of its animations.</summary>
internal sealed class ServerMovement(MovableEntity entity)
{
    /// <summary>Places the entity, and animates its flight or walk. A sliding entity has no walking animation.</summary>
    public void MoveTo(Vector4 place)
    {
        entity.serverPos = place;
        entity.ChangeState(ENTITY_STATE.NAVI_MOVE);
        if (!entity.GetField("ignoreMapHeight", false)) place.Y = entity.GetMapHeight(place.X, place.Y, place.Z);
        var delta = place.AsVector3() - entity.GetClientPos();
        entity.SetAgentPosition(place.X, place.Y, place.Z, place.W);
        if (entity.isMainPlayer) entity.CheckSwim(place.AsVector3());
        if (entity.isFly) entity.StartFlyMove(delta);
        else if (entity.isSliding) entity.StopMove();
        else entity.StartMoveAnim();
    }

    /// <summary>Teleports the entity, and ends its jump. If it follows a path, searches a new one to the same destination.</summary>
    public void Teleport(Vector4 place)
    {
        entity.serverPos = place;
        if (entity.isMainPlayer)
        {
            if (!entity.isFreeFall) entity.CheckFreeFall(place.X, place.Y, place.Z, -1);
            entity.CheckSwim(place.AsVector3());
        }

        entity.motorView.OrNull()?.Teleport(place.AsVector3(), Mathx.AngleAxis(place.W, Vector3.UnitY));
        // Otherwise the jump would continue at its old height.
        if (entity.IsJumping()) entity.OnJumpEnd();
        if (entity.isSwimming) entity.UpdateSwim();
    }

    /// <summary>Teleports the entity during a skill. In free fall it keeps its height.</summary>
    public void TeleportInSkill(Vector4 place)
    {
        float height = entity.isFreeFall ? entity.GetClientPos().Y : place.Y;
        Teleport(place);
        if (entity.isFreeFall) entity.positionAgent!.Position = place.AsVector3() with { Y = height };
    }

    /// <summary>
    /// Moves the entity by the root motion of one frame, as far as obstacles and the function "checkSkillAnimMoveDistance" of its Lua table allow.
    /// Without that function, it doesn't move.
    /// </summary>
    public void ApplyRootMotion(Vector3 delta)
    {
        float length = delta.Length(), distance = length;
        if (length == 0) return;
        var direction = delta / length;
        int layers = entity.GetMoveSkillLayer();
        if (!MoveUtil.CheckCanMoveTo(entity, length, ref direction, ref distance, layers)) return;
        if (length - distance < 0.1f && !MoveUtil.CheckSlope(entity, direction, layers)) return;
        distance = MathF.Min(distance, entity.CallLua<float>("checkSkillAnimMoveDistance", direction, distance));
        if (distance <= 0) return;
        var place = entity.GetClientPos() + (direction * distance);
        if (entity.isMainPlayer)
        {
            entity.CheckFreeFall(place.X, place.Y, place.Z, -1);
            entity.CheckSwim(place);
        }

        entity.positionAgent!.Position = place with { Y = entity.GetMapHeight(place.X, place.Y, place.Z) };
    }
}

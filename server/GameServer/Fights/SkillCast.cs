using GameServer.Messages;

namespace GameServer.Fights;

/// <summary>A cast whose hit is still pending.</summary>
/// <param name="From">The user's position at the start of the cast.</param>
/// <param name="Aim">The position that the skill is aimed at, with the user's heading.</param>
internal sealed record SkillCast(Entity User, Skill Skill, Entity? Target, Vector2 From, Place Aim)
{
    /// <summary>The distance in metres within which a skill with a cone hits at any angle.</summary>
    private const float PointBlankRange = 0.5f;

    /// <summary>Whether an entity is within the skill's cone or radius. A skill without either only hits its target, if that is in range.</summary>
    /// <param name="slack">
    /// The latency allowance in metres. The entity counts as that much nearer, since it may have been nearer on the user's screen.
    /// </param>
    public bool Hits(Entity other, float slack)
    {
        float distance = Vector2.Distance(From, other.Spot) - slack;
        if (Skill.Cone > 0) return distance <= Skill.Range && (distance <= PointBlankRange || PlaceMath.AngleBetween(Aim.Yaw, PlaceMath.YawFromDirection(other.Spot - From)) <= Skill.Cone / 2);
        if (Skill.Radius > 0) return Vector2.Distance(Aim.Spot, other.Spot) - slack <= Skill.Radius;
        return other == Target && distance <= Skill.Range;
    }
}

using GameServer.Messages;

namespace GameServer.Fights;

/// <summary>A skill under way.</summary>
/// <param name="From">Where its user stood when it began.</param>
/// <param name="Aim">The place it is meant for, and where its user looks.</param>
internal sealed record Strike(Being User, Skill Skill, Being? Target, Vector2 From, Place Aim)
{
    /// <summary>Whoever is so near is before the user, wherever he looks.</summary>
    private const float Touching = 0.5f;

    /// <summary>Whether it strikes somebody.</summary>
    /// <param name="slack">How much nearer they may have been when the user saw them.</param>
    public bool Hits(Being other, float slack)
    {
        float distance = Vector2.Distance(From, other.Spot) - slack;
        if (Skill.Cone > 0) return distance <= Skill.Reach && (distance <= Touching || Places.Between(Aim.Yaw, Places.YawOf(other.Spot - From)) <= Skill.Cone / 2);
        if (Skill.Radius > 0) return Vector2.Distance(Aim.Spot, other.Spot) - slack <= Skill.Radius;
        return other == Target && distance <= Skill.Reach;
    }
}

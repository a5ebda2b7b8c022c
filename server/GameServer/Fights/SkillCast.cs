using GameServer.Messages;

namespace GameServer.Fights;

/// <summary>A cast whose hit is still pending.</summary>
/// <param name="From">The user's position at the start of the cast.</param>
/// <param name="Aim">The position that the skill is aimed at, with the user's heading.</param>
internal sealed record SkillCast(Entity User, Skill Skill, Entity? Target, Vector2 From, Place Aim)
{
    /// <summary>The distance in metres within which a skill with a cone hits at any angle.</summary>
    private const float PointBlankRange = 0.5f;

    /// <summary>The height in metres up to which creatures reach, above the ground.</summary>
    public const float CreatureReach = 2.5f;

    /// <summary>
    /// The minimum hit delay in seconds at which clients mark the area of a creature's skill, as in effects.lua. Faster skills hit before a standing
    /// player can leave.
    /// </summary>
    private const float MinWarningTime = 0.8f;

    /// <summary>
    /// Whether an entity is in the skill's area. For a player's skill, it counts as nearer by the distance that both move within the latency
    /// allowance, since it may have been nearer on the user's screen.
    /// </summary>
    public bool Hits(Entity other) => Hits(other, other.Spot, User.Session is null ? 0 : Entity.LatencyAllowance * (User.Character.Speed + other.Character.Speed));

    /// <summary>
    /// Whether a player in the area of a creature's skill may be outside on his own screen, since he may have moved on in any direction after his
    /// last report.
    /// </summary>
    public bool MayBeEvadedBy(Entity player)
    {
        const int directions = 12;
        return User.Session is null && (player.Character.Speed > 0 || Skill.HitDelay >= MinWarningTime) && Enumerable.Range(0, directions)
            .Any(i => !Hits(player, player.Spot + (PlaceMath.DirectionFromYaw(360 * i / directions) * player.UnreportedDistance), 0));
    }

    /// <summary>
    /// Whether a player is above the area of a creature's skill, in flight or on a roof. The ground may rise by 45° from the creature, or from the
    /// position that the skill is aimed at.
    /// </summary>
    private bool IsBelow(Entity player)
    {
        if (User.Session is not null || (Skill.Cone == 0 && Skill.Radius == 0)) return false;
        var (spot, height) = Skill.Radius > 0 ? (Aim.Spot, Aim.Y) : (From, User.Character.Place.Y);
        return player.Character.Place.Y - height > CreatureReach + Vector2.Distance(player.Spot, spot);
    }

    /// <summary>Whether a position is within the skill's cone or radius. A skill without either only hits its target, if that is in range.</summary>
    /// <param name="slack">The distance in metres by which the position counts as nearer.</param>
    private bool Hits(Entity other, Vector2 spot, float slack)
    {
        if (IsBelow(other)) return false;
        float distance = Vector2.Distance(From, spot) - slack;
        if (Skill.Cone > 0) return distance <= Skill.Range && (distance <= PointBlankRange || PlaceMath.AngleBetween(Aim.Yaw, PlaceMath.YawFromDirection(spot - From)) <= Skill.Cone / 2);
        if (Skill.Radius > 0) return Vector2.Distance(Aim.Spot, spot) - slack <= Skill.Radius;
        return other == Target && distance <= Skill.Range;
    }
}

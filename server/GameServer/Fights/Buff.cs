namespace GameServer.Fights;

/// <summary>A temporary effect on an entity, good or bad.</summary>
/// <param name="Ends">The world time at which it ends.</param>
/// <param name="By">The entity that has caused it, and to which its damage is attributed; null for none.</param>
internal sealed record Buff(BuffKind Kind, double Ends, Entity? By);

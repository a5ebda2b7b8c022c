namespace GameServer.Fights;

/// <summary>A temporary effect on an entity, good or bad.</summary>
/// <param name="By">The entity that has caused it, and to which its damage is attributed.</param>
internal sealed record Buff(BuffKind Kind, double Ends, Entity? By);

namespace GameServer.Fights;

/// <summary>Something that helps or harms a being for a while.</summary>
/// <param name="By">Who has begun it, and so does its harm.</param>
internal sealed record Buff(BuffKind Kind, double Ends, Being? By);

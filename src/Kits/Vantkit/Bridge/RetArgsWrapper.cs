namespace Nimbrel.Vantkit;

/// <summary>An answer of the account kit, queued for the main thread.</summary>
public sealed record RetArgsWrapper(int MethodId, string RetJson);

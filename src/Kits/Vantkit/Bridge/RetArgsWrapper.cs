namespace Nimbrel.Vantkit;

/// <summary>An answer of the account kit, queued for the main thread.</summary>
/// <param name="MethodId">See <see cref="VantkitMethodNameID"/>.</param>
public sealed record RetArgsWrapper(int MethodId, string RetJson);

namespace Nimbrel.Vantkit;

/// <summary>An answer of the kit on its way to the main thread.</summary>
public sealed record RetArgsWrapper(int MethodId, string RetJson);

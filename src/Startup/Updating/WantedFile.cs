namespace Startup;

/// <summary>A file that an updater wants to have.</summary>
/// <param name="Name">What its list calls it.</param>
/// <param name="Address">Where it comes from.</param>
/// <param name="Target">Where it is put.</param>
/// <param name="Digest">What it is known by; see <see cref="Startup.Digest"/>.</param>
/// <param name="Size">Bytes; 0 when that is not known.</param>
public readonly record struct WantedFile(string Name, string Address, string Target, string Digest, long Size);

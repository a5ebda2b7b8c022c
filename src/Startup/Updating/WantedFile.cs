namespace Startup;

/// <summary>A file to download.</summary>
/// <param name="Name">Its name in the list.</param>
/// <param name="Address">Its address on the server.</param>
/// <param name="Target">The local path to write it to.</param>
/// <param name="Digest">Its expected digest; see <see cref="Startup.Digest"/>.</param>
/// <param name="Size">Its size in bytes; 0 when that is unknown.</param>
public readonly record struct WantedFile(string Name, string Address, string Target, string Digest, long Size);

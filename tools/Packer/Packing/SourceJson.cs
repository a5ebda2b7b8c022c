using System.Text.Json;

namespace Packer.Packing;

/// <summary>How people write sources: with comments, and with a comma behind the last entry if they like.</summary>
internal static class SourceJson
{
    public static JsonDocumentOptions Options { get; } = new()
    {
        CommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
    };
}

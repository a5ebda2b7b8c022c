using System.Text.Json;

namespace Engine.Platform;

/// <summary>JSON as people write it: with comments, and with a comma behind the last entry if they like.</summary>
public static class HandwrittenJson
{
    public static JsonDocumentOptions Form { get; } = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };
}

using System.Text.Json;

namespace Engine.Platform;

/// <summary>Parser options for JSON that people edit: comments and trailing commas are allowed.</summary>
public static class RelaxedJson
{
    public static JsonDocumentOptions Form { get; } = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };
}

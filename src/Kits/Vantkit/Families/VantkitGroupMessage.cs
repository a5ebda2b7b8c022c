/*
 * Holds the content that VantkitGroup.SendGroupMessage turns into text by ToString and passes on
 * with the guild's unionID. Wire sets the JSON names.
 */
namespace Nimbrel.Vantkit;

/// <summary>A message to a chat group.</summary>
public class VantkitGroupMessage : JsonSerializable
{
    [Wire("type")] public int Type { get; set; }

    [Wire("actionReport")] public int ActionReport { get; set; }

    [Wire("title")] public string? Title { get; set; }

    [Wire("desc")] public string? Desc { get; set; }

    [Wire("link")] public string? Link { get; set; }

    [Wire("extraJson")] public string? ExtraJson { get; set; }
}

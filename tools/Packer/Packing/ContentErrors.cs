using System.Collections.Concurrent;
using System.Text.Json;

namespace Packer.Packing;

/// <summary>All errors in the source files, collected over a whole run.</summary>
internal sealed class ContentErrors
{
    private readonly ConcurrentDictionary<string, byte> lines = new();

    public int Count => lines.Count;

    /// <param name="place">The object and field in the file; empty for the file as a whole.</param>
    public void Add(string file, string place, string message) =>
        lines.TryAdd(place.Length == 0 ? $"{file}: {message}" : $"{file}: {place}: {message}", 0);

    /// <summary>
    /// Whether an exception means that a source file has other content than the code expects, which is the author's mistake. Anything else is an error
    /// in the code, and needs the stack trace.
    /// </summary>
    public static bool IsAboutContent(Exception exception) =>
        exception is RecipeException or FormatException or InvalidDataException or IOException || exception.Source?.StartsWith("System.Text.Json", StringComparison.Ordinal) == true;

    /// <summary>Returns the message of an exception; for JSON errors with the line number, from 1 on as in editors.</summary>
    public static string Explain(Exception exception) =>
        exception is JsonException { LineNumber: { } line } ? $"line {line + 1}: {exception.Message.Split(" LineNumber")[0]}" : exception.Message;

    /// <summary>Returns one line for each error, sorted by file.</summary>
    public IEnumerable<string> Sorted() => lines.Keys.Order(StringComparer.Ordinal);
}

/*
 * Maps layer names to numbers for looking up the layers that source files name. Read collects
 * mistakes in the settings file as errors and still returns a usable table, while NumberOf throws
 * for an unknown name.
 */
using System.Text.Json;

namespace Packer.Packing;

/// <summary>The names of object layers, as defined in "layers.json", with their numbers.</summary>
internal sealed class LayerNames
{
    public const string FileName = "layers.json";

    /// <summary>
    /// Ignores case. "Default" exists even without a file, but an entry of that name replaces its
    /// number.
    /// </summary>
    private readonly Dictionary<string, int> numbers = new(StringComparer.OrdinalIgnoreCase) { ["Default"] = 0 };

    private LayerNames()
    {
    }

    public static LayerNames Read(GameFolder folder, ContentErrors errors)
    {
        var names = new LayerNames();
        if (folder.Find(FileName) is not { } file) return names;
        try
        {
            using var json = JsonDocument.Parse(folder.Read(file), RelaxedJson.Form);
            foreach (var entry in json.RootElement.EnumerateObject())
            {
                // Throws for text or 1.5, which ends the loop but keeps earlier entries; -1 is
                // only reported, and reading goes on.
                int number = entry.Value.GetInt32();
                if (number is >= 0 and < GameObject.LayerCount) names.numbers[entry.Name] = number;
                else errors.Add(FileName, entry.Name, "a layer is a number from 0 to 31.");
            }
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException or FormatException)
        {
            errors.Add(FileName, "", ContentErrors.Explain(exception));
        }

        return names;
    }

    public int NumberOf(string name) => numbers.TryGetValue(name, out int number)
        ? number
        : throw new WrongValueException($"{FileName} names no layer {name}{NearestName.Hint(name, numbers.Keys)}");
}

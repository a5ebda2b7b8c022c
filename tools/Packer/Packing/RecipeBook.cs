using System.Reflection;
using System.Text.Json;

namespace Packer.Packing;

/// <summary>Finds the game's recipes by class name, and runs them.</summary>
/// <param name="file">The assembly with the recipes. May be missing.</param>
internal sealed class RecipeBook(string file)
{
    private readonly Dictionary<string, Type> recipes = !File.Exists(file) ? [] : Assembly.LoadFrom(file).GetTypes()
        .Where(static type => type.IsSubclassOf(typeof(Recipe)) && !type.IsAbstract)
        .ToDictionary(static type => type.Name, StringComparer.OrdinalIgnoreCase);

    private readonly Lazy<CodeDigests> digests = new(() => new CodeDigests(file));

    /// <summary>Returns a digest of the code of a recipe and of all classes in its assembly that it depends on.</summary>
    /// <param name="recipe">The full name of its class.</param>
    public NamedDigest DigestOf(string recipe) => digests.Value.Of(recipe);

    /// <summary>Generates an asset from { "recipe": "PineTree", "height": 6 }. Null when that fails, which is reported.</summary>
    public EngineObject? Make(JsonElement json, Type type, Source source)
    {
        if (!json.TryGetProperty("recipe", out var name))
        {
            source.Report("it takes the path of a file, or a \"recipe\" with its parameters.");
            return null;
        }

        if (!recipes.TryGetValue(name.ToString(), out var found))
        {
            source.Report($"there is no recipe {name}{NearestName.Hint(name.ToString(), recipes.Keys)}");
            return null;
        }

        source.RecordRecipe(found);
        source.Enter(found.Name);
        var values = new Dictionary<StoredMember, object?>();
        try
        {
            var recipe = (Recipe)Activator.CreateInstance(found)!;

            // The requested type may be from the game's own code, which a recipe can't declare as its product.
            bool mayFit = type.IsAssignableFrom(recipe.Product) || recipe.Product.IsAssignableFrom(type);
            if (!mayFit) throw new RecipeException($"it makes a {recipe.Product.Name}, not a {type.Name}.");
            int known = source.ErrorCount;
            values = new SourceValues(source).ReadMembers(json, found, "recipe");
            if (source.ErrorCount > known) return null;
            var made = Generate(recipe, values, source);
            if (!type.IsInstanceOfType(made)) throw new RecipeException($"it makes a {made.GetType().Name}, not a {type.Name}.");
            if (made.Name.Length == 0) made.Name = found.Name;
            return made;
        }
        catch (Exception exception)
        {
            source.Report(ContentErrors.IsAboutContent(exception) ? exception.Message
                : FindWrongValue(json, found, values, source) is { } field ? $"{field.Name}: {field.Value.GetRawText()} is no value that fits."
                : $"it fails with {exception}");
            return null;
        }
        finally
        {
            source.Leave();
        }
    }

    private static EngineObject Generate(Recipe recipe, Dictionary<StoredMember, object?> values, Source source)
    {
        foreach (var (member, value) in values) member.SetValue(recipe, value);
        return recipe.Generate(new SourceContext(source));
    }

    /// <summary>
    /// Returns the field that makes a recipe fail, such as a negative length, a count of 0 or null: the recipe succeeds with the default in its place.
    /// Null when the failure has another cause, which is an error in the recipe's code.
    /// </summary>
    private static JsonProperty? FindWrongValue(JsonElement json, Type recipe, Dictionary<StoredMember, object?> values, Source source)
    {
        var others = new Dictionary<StoredMember, object?>(values);
        foreach (var (member, _) in values.Where(static one => one.Value is null or <= 0 or <= 0f))
        {
            others.Remove(member);
            try
            {
                Generate((Recipe)Activator.CreateInstance(recipe)!, others, source);
                return json.EnumerateObject().Last(field => field.Name.Equals(member.Name, StringComparison.OrdinalIgnoreCase));
            }
            catch (Exception)
            {
                // Another parameter may be wrong as well.
            }
        }

        return null;
    }
}

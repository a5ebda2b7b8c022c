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
        try
        {
            var recipe = (Recipe)Activator.CreateInstance(found)!;

            // The requested type may be from the game's own code, which a recipe can't declare as its product.
            bool mayFit = type.IsAssignableFrom(recipe.Product) || recipe.Product.IsAssignableFrom(type);
            if (!mayFit) throw new RecipeException($"it makes a {recipe.Product.Name}, not a {type.Name}.");
            int known = source.ErrorCount;
            foreach (var (member, value) in new SourceValues(source).ReadMembers(json, found, "recipe")) member.SetValue(recipe, value);
            if (source.ErrorCount > known) return null;
            var made = recipe.Generate(new SourceContext(source));
            if (!type.IsInstanceOfType(made)) throw new RecipeException($"it makes a {made.GetType().Name}, not a {type.Name}.");
            if (made.Name.Length == 0) made.Name = found.Name;
            return made;
        }
        catch (Exception exception)
        {
            source.Report(exception is RecipeException or WrongValueException ? exception.Message : $"it fails with {exception}");
            return null;
        }
        finally
        {
            source.Leave();
        }
    }
}

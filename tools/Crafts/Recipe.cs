namespace Crafts;

/// <summary>
/// Procedural content: generates an asset in code when the content is packed. The
/// public fields are the parameters that source files can set.
/// </summary>
public abstract class Recipe
{
    /// <summary>The type of the generated asset.</summary>
    public abstract Type Product { get; }

    public abstract EngineObject Generate(RecipeContext context);
}

/// <summary>A recipe for one type of asset: a mesh, a texture, a clip, a data asset, or a whole template (GameObject).</summary>
public abstract class Recipe<T> : Recipe where T : EngineObject
{
    public sealed override Type Product => typeof(T);

    public sealed override EngineObject Generate(RecipeContext context) => Build(context);

    protected abstract T Build(RecipeContext context);
}

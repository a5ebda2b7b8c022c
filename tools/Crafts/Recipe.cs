namespace Crafts;

/// <summary>Builds an asset in code when the content is packed. Its public fields are the parameters that sources may set.</summary>
public abstract class Recipe
{
    /// <summary>What kind of asset it makes.</summary>
    public abstract Type Product { get; }

    public abstract EngineObject Follow(RecipeContext context);
}

/// <summary>A recipe for a mesh, a texture, a data asset, or a whole template.</summary>
public abstract class Recipe<T> : Recipe where T : EngineObject
{
    public sealed override Type Product => typeof(T);

    public sealed override EngineObject Follow(RecipeContext context) => Build(context);

    protected abstract T Build(RecipeContext context);
}

namespace Engine.Graphics;

/// <summary>Variants of shaders that a part of the game will need, to be compiled before it starts.</summary>
[Exposed]
public sealed class ShaderVariantList(IReadOnlyList<ShaderVariant> variants) : EngineObject
{
    public IReadOnlyList<ShaderVariant> Variants => variants;

    /// <summary>Whether all of them are compiled.</summary>
    [Exposed] public bool IsWarm => All(static (pass, keywords) => pass.HasProgram(keywords));

    /// <summary>Compiles those that are not, which takes some milliseconds each.</summary>
    [Exposed]
    public void WarmUp() => All(static (pass, keywords) =>
    {
        pass.GetProgram(keywords);
        return true;
    });

    private bool All(Func<ShaderPass, ulong, bool> check)
    {
        foreach (var (shader, keywords) in variants)
        {
            if (!shader) continue;
            foreach (var pass in shader.Passes)
                if (!check(pass, pass.BitsOf(keywords.Contains))) return false;
        }

        return true;
    }
}

/// <summary>A shader with the keywords that are on.</summary>
public readonly record struct ShaderVariant(Shader Shader, string[] Keywords);

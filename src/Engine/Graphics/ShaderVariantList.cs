namespace Engine.Graphics;

/// <summary>A program that will be needed: a pass of a shader with some of its keywords.</summary>
public sealed record ShaderVariant(string Shader, string Pass, string[] Keywords);

/// <summary>Programs to compile before they are needed, so that the game does not halt when it first shows something.</summary>
[Exposed]
public sealed class ShaderVariantList(IReadOnlyList<ShaderVariant> variants) : EngineObject
{
    private int warmed;

    public IReadOnlyList<ShaderVariant> Variants => variants;

    [Exposed] public int Count => variants.Count;

    /// <summary>All programs are there.</summary>
    [Exposed] public bool IsWarm => warmed >= variants.Count;

    /// <summary>Compiles what is still missing.</summary>
    [Exposed]
    public void WarmUp()
    {
        while (!IsWarm) WarmUpNext();
    }

    /// <summary>Compiles one program more. False when all are there.</summary>
    [Exposed]
    public bool WarmUpNext()
    {
        if (IsWarm) return false;
        var (name, tag, keywords) = variants[warmed++];
        if (Shader.Find(name)?.FindPass(tag) is { } pass) pass.GetProgram(pass.MaskOf(keywords));
        else Log.Error($"{this} names pass {tag} of shader {name}, which is not there.");
        return true;
    }
}

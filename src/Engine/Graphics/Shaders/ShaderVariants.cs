using System.Diagnostics;

namespace Engine.Graphics;

/// <summary>A list of shader variants to compile in advance, so that the game doesn't stall when they are first needed.</summary>
public sealed class ShaderVariants : DataAsset
{
    /// <summary>The time budget of <see cref="WarmUpSome"/>, so that a loading screen stays animated.</summary>
    private static readonly TimeSpan budget = TimeSpan.FromMilliseconds(15);

    public List<ShaderVariant> Variants = [];

    private int next;

    /// <summary>Whether all variants are compiled.</summary>
    public bool IsWarm => Variants.TrueForAll(static variant => variant.IsWarm);

    /// <summary>Compiles all remaining variants. Does nothing without a graphics device.</summary>
    public void WarmUp()
    {
        while (WarmUpSome())
        {
        }
    }

    /// <summary>Compiles further variants for a limited time. Returns false once all are compiled, or without a graphics device.</summary>
    public bool WarmUpSome()
    {
        long start = Stopwatch.GetTimestamp();
        for (; GraphicsDevice.IsReady && next < Variants.Count; next++)
        {
            if (Stopwatch.GetElapsedTime(start) > budget) return true;
            Variants[next].WarmUp(Name);
        }

        next = 0;
        return false;
    }
}

/// <summary>A shader with a set of enabled keywords.</summary>
[Record]
public sealed class ShaderVariant
{
    public string Shader = "";
    public List<string> Keywords = [];

    internal bool IsWarm => Graphics.Shader.Find(Shader) is { } shader && shader.Passes.All(pass => pass.HasProgram(BitsOf(pass)));

    internal void WarmUp(string list)
    {
        if (Graphics.Shader.Find(Shader) is not { } shader)
        {
            Log.Error($"{list} lists the shader {Shader}, which doesn't exist.");
            return;
        }

        foreach (var pass in shader.Passes) pass.GetProgram(BitsOf(pass));
    }

    private ulong BitsOf(ShaderPass pass)
    {
        ulong bits = 0;
        for (int i = 0; i < pass.Variants.Count; i++)
            if (Keywords.Contains(pass.Variants[i])) bits |= 1ul << i;
        return bits;
    }
}

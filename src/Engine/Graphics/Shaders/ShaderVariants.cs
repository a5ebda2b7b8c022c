using System.Diagnostics;

namespace Engine.Graphics;

/// <summary>Lists the shaders that play will need, in the variants it will need, so that they are compiled before and not in the middle of it.</summary>
public sealed class ShaderVariants : DataAsset
{
    /// <summary>What <see cref="WarmUpSome"/> may take, so that a picture can go on moving meanwhile.</summary>
    private static readonly TimeSpan moment = TimeSpan.FromMilliseconds(15);

    public List<ShaderVariant> Variants = [];

    private int next;

    /// <summary>Whether everything on the list is compiled.</summary>
    public bool IsWarm => Variants.TrueForAll(static variant => variant.IsWarm);

    /// <summary>Compiles what isn't yet, however long that takes. Where nothing is drawn, nothing needs to be.</summary>
    public void WarmUp()
    {
        while (WarmUpSome())
        {
        }
    }

    /// <summary>Goes on compiling for a moment. False once everything is.</summary>
    public bool WarmUpSome()
    {
        long start = Stopwatch.GetTimestamp();
        for (; GraphicsDevice.IsReady && next < Variants.Count; next++)
        {
            if (Stopwatch.GetElapsedTime(start) > moment) return true;
            Variants[next].WarmUp(Name);
        }

        next = 0;
        return false;
    }
}

/// <summary>One shader with the keywords that are on.</summary>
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
            Log.Error($"{list} lists the shader {Shader}, which is not there.");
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

using System.Globalization;
using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>The uniform block of the shader globals. Each value gets its offset when a shader first declares it.</summary>
internal static class GlobalValues
{
    /// <summary>The size of the keyword flags at the start of the uniform block: 128 bits.</summary>
    private const int SwitchBytes = 16;

    private static readonly Dictionary<PropertyId, GlobalValue> declared = [];
    private static readonly Dictionary<string, int> switches = new(StringComparer.Ordinal);
    private static readonly Lock turn = new();
    private static byte[] block = new byte[4096];
    private static int used = SwitchBytes;
    private static (int Values, int Keywords) written;
    private static BufferSlice slice;

    /// <summary>Parses the declaration of a shader global, like "vec4 _Lights[32];" or "float _Haze = 0.5;", and reserves its space in the
    /// uniform block.</summary>
    public static GlobalValue Declare(string text, CodeLine at)
    {
        var words = text.Split("//")[0].Split([' ', '\t', ';', '='], StringSplitOptions.RemoveEmptyEntries);
        if (words.Length < 2) throw new ShaderException($"{at.File}:{at.Number}: A global needs a type and a name.");
        string name = words[1];
        int length = 0;
        if (name.IndexOf('[') is > 0 and var bracket)
        {
            if (!int.TryParse(name.AsSpan(bracket + 1).TrimEnd(']'), out length)) throw new ShaderException($"{at.File}:{at.Number}: The length of {name} is not a number.");
            name = name[..bracket];
        }

        lock (turn)
        {
            if (declared.TryGetValue(name, out var known))
            {
                if (known.Type != words[0] || known.Length != length)
                    throw new ShaderException($"{at.File}:{at.Number}: {name} is declared elsewhere as {known.Declaration}.");
                return known;
            }

            bool isTexture = words[0].Contains("sampler", StringComparison.Ordinal);
            int start = isTexture ? -1 : Reserve(words[0], length, at);
            var value = new GlobalValue(name, words[0], start, length, words.Length > 2 ? words[2] : "black");
            if (!isTexture && words.Length > 2) SetDefault(value, words.AsSpan(2), at);
            declared[name] = value;
            written = default;
            return value;
        }
    }

    /// <summary>
    /// The number of keywords that shaders test at run time, see <see cref="SwitchBit"/>. When it grows, <see cref="MaterialBinding"/> recomputes
    /// the flags of each material.
    /// </summary>
    public static int SwitchCount => switches.Count;

    /// <summary>
    /// Returns the index of a keyword's flag, which is reserved on first use. Shaders test the flag at run time, instead of being compiled with and
    /// without the keyword.
    /// </summary>
    public static int SwitchBit(string keyword)
    {
        lock (turn)
        {
            if (switches.TryGetValue(keyword, out int known)) return known;
            if (switches.Count >= SwitchBytes * 8) throw new ShaderException($"There are too many switches to add {keyword}.");
            written = default;
            return switches[keyword] = switches.Count;
        }
    }

    /// <summary>Returns the flags of those keywords that shaders test at run time (see <see cref="SwitchBit"/>), as 128 bits in a vector.</summary>
    public static Vector4 FlagsOf(HashSet<string> keywords)
    {
        Span<uint> flags = stackalloc uint[4];
        foreach (string keyword in keywords)
            if (switches.TryGetValue(keyword, out int bit)) flags[bit >> 5] |= 1u << (bit & 31);
        return MemoryMarshal.Read<Vector4>(MemoryMarshal.AsBytes(flags));
    }

    /// <summary>Returns the uniform block on the GPU. It is uploaded again after changes, and in each new frame.</summary>
    public static BufferSlice Ready(bool newFrame)
    {
        var values = ShaderGlobals.Values;
        var wanted = (values.Version, ShaderGlobals.KeywordVersion);
        if (written == wanted && !newFrame) return slice;
        written = wanted;
        MemoryMarshal.Write(block, FlagsOf(ShaderGlobals.Keywords));
        for (int i = 0; i < values.Count; i++)
        {
            var id = values.IdAt(i);
            if (!declared.TryGetValue(id, out var value) || value.IsTexture) continue;
            ValueWriter.Write(values.Find(id, out var kind), kind, value.Size, value.IsInt, Math.Max(1, value.Length), block.AsSpan(value.Start));
        }

        return slice = StreamBuffer.Write<byte>(block.AsSpan(0, used));
    }

    /// <summary>Sets the default value of a shader global from the numbers in its declaration. Colours are in linear light.</summary>
    private static void SetDefault(GlobalValue value, ReadOnlySpan<string> words, CodeLine at)
    {
        Span<float> numbers = stackalloc float[4];
        if (value.Length > 0 || value.IsInt || words.Length != value.Size / sizeof(float)) throw new ShaderException($"{at.File}:{at.Number}: The default of {value.Id.Name} doesn't match its type.");
        for (int i = 0; i < words.Length; i++)
            if (!float.TryParse(words[i], CultureInfo.InvariantCulture, out numbers[i])) throw new ShaderException($"{at.File}:{at.Number}: The default of {value.Id.Name} is not a number.");
        MemoryMarshal.AsBytes(numbers[..words.Length]).CopyTo(block.AsSpan(value.Start));
    }

    private static int Reserve(string type, int length, CodeLine at)
    {
        int size = ValueWriter.SizeOf(type);
        if (size == 0) throw new ShaderException($"{at.File}:{at.Number}: A global can't be a {type}.");
        // Aligned to 16 bytes: arrays and matrices require it, and for other values it is simpler.
        int start = used;
        used += ((ValueWriter.StrideOf(size) * Math.Max(1, length)) + 15) & ~15;
        if (used > block.Length) Array.Resize(ref block, Math.Max(used, block.Length * 2));
        return start;
    }
}

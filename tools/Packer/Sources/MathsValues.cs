using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Packer.Sources;

/// <summary>Reads vectors, rotations, bounds, colours, curves and gradients from JSON.</summary>
internal static class MathsValues
{
    /// <summary>
    /// Converts JSON to a mathematical type such as a vector, rotation, colour or curve; returns null for any other type. Throws for an
    /// invalid value, which <see cref="SourceValues"/> reports.
    /// </summary>
    public static object? Read(JsonElement json, Type type) => type switch
    {
        _ when type == typeof(Vector2) => ReadPlain<Vector2>(json),
        _ when type == typeof(Vector3) => ReadPlain<Vector3>(json),
        _ when type == typeof(Vector4) => ReadPlain<Vector4>(json),
        _ when type == typeof(Quaternion) => ReadRotation(json),
        _ when type == typeof(Matrix4x4) => ReadPlain<Matrix4x4>(json),
        _ when type == typeof(Rect) => ReadPlain<Rect>(json),
        _ when type == typeof(Bounds) => ReadPlain<Bounds>(json),
        _ when type == typeof(Ray) => ReadPlain<Ray>(json),
        _ when type == typeof(Color) => ReadColor(json),
        _ when type == typeof(Color32) => (Color32)ReadColor(json),
        _ when type == typeof(AnimationCurve) => ReadCurve(json),
        _ when type == typeof(Gradient) => ReadGradient(json),
        _ => null,
    };

    /// <summary>Reads a struct of floats: a list with all its numbers, or a single one for all.</summary>
    private static T ReadPlain<T>(JsonElement json) where T : unmanaged
    {
        int count = Unsafe.SizeOf<T>() / sizeof(float);
        float[] numbers = json.ValueKind == JsonValueKind.Number ? [.. Enumerable.Repeat(ReadNumber(json), count)] : ReadNumbers(json);
        return numbers.Length == count
            ? MemoryMarshal.Cast<float, T>(numbers)[0]
            : throw new WrongValueException($"a {typeof(T).Name} has {count} numbers, not {numbers.Length}.");
    }

    /// <summary>Reads a number, and refuses those that are too great for a float, since they would become infinite.</summary>
    public static float ReadNumber(JsonElement json) => json.GetSingle() is var number && float.IsFinite(number) ? number : throw new FormatException();

    private static float[] ReadNumbers(JsonElement json) => [.. json.EnumerateArray().Select(ReadNumber)];

    /// <summary>Reads a rotation: angles about x, y and z in degrees, one angle about y, or the four numbers of a quaternion.</summary>
    private static Quaternion ReadRotation(JsonElement json)
    {
        if (json.ValueKind == JsonValueKind.Number) return Mathx.Euler(0, ReadNumber(json), 0);
        if (json.GetArrayLength() != 4) return Mathx.Euler(ReadPlain<Vector3>(json));
        return ReadPlain<Quaternion>(json) is var rotation && rotation.LengthSquared() > 0 ? Quaternion.Normalize(rotation) : throw new WrongValueException("a rotation can't be four zeros.");
    }

    /// <summary>Reads a colour: "#FFCC00", optionally with two more digits for alpha, or three or four numbers from 0 to 1.</summary>
    public static Color ReadColor(JsonElement json)
    {
        if (json.ValueKind == JsonValueKind.String)
            return Color.TryParse(json.GetString(), out var color) ? color : throw new WrongValueException($"{json.GetRawText()} is no colour like \"#FFCC00\".");
        return json.GetArrayLength() == 3 ? ((Color)new Vector4(ReadPlain<Vector3>(json), 1)) : ReadPlain<Color>(json);
    }

    /// <summary>Reads a curve: a number for a constant, or a list of keys [time, value].</summary>
    /// <remarks>
    /// A key may have one or two slopes at its end: before and after it. With wrap modes: { "keys": [ … ], "before": "Loop", "after": "Loop" }.
    /// </remarks>
    private static AnimationCurve ReadCurve(JsonElement json)
    {
        if (json.ValueKind == JsonValueKind.Number) return AnimationCurve.Constant(ReadNumber(json));
        if (json.ValueKind == JsonValueKind.Array) return new AnimationCurve([.. json.EnumerateArray().Select(ReadKey)]);

        var curve = ReadCurve(json.GetProperty("keys"));
        if (json.TryGetProperty("before", out var before)) curve.PreWrap = Enum.Parse<WrapMode>(before.GetString()!, ignoreCase: true);
        if (json.TryGetProperty("after", out var after)) curve.PostWrap = Enum.Parse<WrapMode>(after.GetString()!, ignoreCase: true);
        return curve;
    }

    private static CurveKey ReadKey(JsonElement json)
    {
        float[] numbers = ReadNumbers(json);
        return numbers.Length switch
        {
            2 => new CurveKey(numbers[0], numbers[1]),
            3 => new CurveKey(numbers[0], numbers[1], numbers[2], numbers[2]),
            4 => new CurveKey(numbers[0], numbers[1], numbers[2], numbers[3]),
            _ => throw new WrongValueException("a key of a curve is [time, value], optionally followed by one or two slopes."),
        };
    }

    /// <summary>Reads a gradient: a list of evenly spread colours, or keys: { "colors": [[0, "#FFFFFF"], …], "alphas": [[0, 1], …] }.</summary>
    private static Gradient ReadGradient(JsonElement json)
    {
        var gradient = new Gradient();
        if (json.ValueKind == JsonValueKind.Array)
        {
            int count = json.GetArrayLength(), index = 0;
            foreach (var item in json.EnumerateArray())
            {
                float time = count > 1 ? index++ / (count - 1f) : 0;
                var color = ReadColor(item);
                gradient.Colors.Add((time, color));
                gradient.Alphas.Add((time, color.A));
            }

            return gradient;
        }

        if (json.TryGetProperty("colors", out var colors))
            gradient.Colors.AddRange(colors.EnumerateArray().Select(static key => (ReadNumber(key[0]), ReadColor(key[1]))));
        if (json.TryGetProperty("alphas", out var alphas))
            gradient.Alphas.AddRange(alphas.EnumerateArray().Select(static key => (ReadNumber(key[0]), ReadNumber(key[1]))));
        return gradient;
    }
}

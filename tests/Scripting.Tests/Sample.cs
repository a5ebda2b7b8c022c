/*
 * Gives the other tests C# types to reach from Lua, with fields, properties, an event, delegates,
 * overloads and various parameter types. The Exposed attribute marks the members meant for
 * scripts. Method bodies are kept tiny, so that a result shows which overload ran and how
 * arguments were converted. Most state belongs to the instance, but volume is static and shared by
 * all tests.
 */
using System.Collections;

namespace Scripting.Tests;

/// <summary>An exposed class with each kind of member.</summary>
[Exposed]
public class Sample
{
    [Exposed] public int count = 3;
    [Exposed] public readonly string title = "sample";
    /// <summary>
    /// FrameTests uses this as the condition of a script's loop and sets it back to 0.5 from
    /// another thread.
    /// </summary>
    [Exposed] public static float volume = 0.5f;
    [Exposed] public const int Most = 7;

    /// <summary>
    /// Has no Exposed attribute, unlike the fields around it.
    /// </summary>
    public string Hidden = "hidden";

    [Exposed]
    public Sample(int count = 3) => this.count = count;

    [Exposed] public event Action<string>? Spoken;

    [Exposed] public Func<int, int>? scale;

    [Exposed] public List<int> Scores { get; } = [1, 2];

    [Exposed] public Dictionary<string, Sample> Friends { get; } = [];

    [Exposed] public Vector3 Place { get; set; }

    [Exposed] public Sample? Next { get; set; }

    [Exposed] public LogLevel Level { get; set; }

    [Exposed] public LayerMask Layers { get; set; }

    [Exposed] public int? Limit { get; set; }

    [Exposed] public double Add(double a, double b) => a + b;

    [Exposed] public string Describe(int number) => $"number {number}";

    [Exposed] public string Describe(float number) => $"fraction {number}";

    [Exposed] public string Describe(string text) => $"text {text}";

    [Exposed] public string Describe(Sample? sample, bool loud = false) => loud ? "SAMPLE" : "sample";

    /// <summary>
    /// The space at the end tells whether the object counts as true: "object " if so, "object"
    /// otherwise.
    /// </summary>
    [Exposed] public string Describe(GameObject? thing, bool loud = false) => (loud ? "OBJECT" : "object") + (thing ? " " : "");

    [Exposed] public string Join(List<string?> words) => string.Join(' ', words);

    /// <summary>
    /// Sorts by key because a dictionary, like a Lua table, promises no order.
    /// </summary>
    [Exposed] public string JoinFields(Dictionary<string, string> words) => string.Join(' ', words.OrderBy(word => word.Key).Select(word => $"{word.Key}={word.Value}"));

    [Exposed] public string JoinAll(params Sample?[] samples) => string.Join(' ', samples.Select(sample => sample?.title ?? "none"));

    /// <summary>
    /// Integer division drops the remainder, so doubling finds odd numbers: 7 gives a half of 3 and
    /// false, 8 gives 4 and true.
    /// </summary>
    [Exposed] public bool TryHalf(int value, out int half) => (half = value / 2) * 2 == value;

    [Exposed] public void Speak(string text) => Spoken?.Invoke(text);

    [Exposed] public int Scale(int value) => scale?.Invoke(value) ?? value;

    [Exposed] public int Sum(params int[] numbers) => numbers.Sum();

    /// <summary>
    /// Changes the caller's array and returns the same one, so a caller can see whether it passed a
    /// copy.
    /// </summary>
    [Exposed]
    public float[] Move(float[] position, float by)
    {
        position[0] += by;
        return position;
    }

    [Exposed] public void FindAll(List<string> into) => into.AddRange(["a", "b"]);

    [Exposed] public byte[] Reverse(byte[] bytes) => [.. bytes.Reverse()];

    [Exposed] public string NameOf(Type type) => type.Name;

    [Exposed] public string TitleOf(Sample? preferred, Sample other) => (preferred ?? other).title;

    /// <summary>
    /// Runs the enumerator to its end, so an endless one never returns.
    /// </summary>
    [Exposed]
    public int CountSteps(IEnumerator steps)
    {
        int count = 0;
        while (steps.MoveNext()) count++;
        return count;
    }

    [Exposed] public static void Fail(string why) => throw new InvalidOperationException(why);
}

/// <summary>Adds an overload to an inherited method.</summary>
[Exposed]
public class LoudSample : Sample
{
    [Exposed]
    public LoudSample()
    {
    }

    [Exposed] public string Describe(bool loud) => loud ? "LOUD" : "quiet";
}

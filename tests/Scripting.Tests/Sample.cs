namespace Scripting.Tests;

/// <summary>One of everything that a game class shows to scripts.</summary>
[Exposed]
public class Sample
{
    [Exposed] public int count = 3;
    [Exposed] public readonly string title = "sample";
    [Exposed] public static float volume = 0.5f;
    [Exposed] public const int Most = 7;

    public string Hidden = "hidden";

    [Exposed]
    public Sample(int count = 3) => this.count = count;

    [Exposed] public Vector3 Place { get; set; }

    [Exposed] public Sample? Next { get; set; }

    [Exposed] public double Add(double a, double b) => a + b;

    [Exposed] public string Describe(int number) => $"number {number}";

    [Exposed] public string Describe(float number) => $"fraction {number}";

    [Exposed] public string Describe(string text) => $"text {text}";

    [Exposed] public string Describe(Sample? sample, bool loud = false) => loud ? "SAMPLE" : "sample";

    [Exposed] public bool TryHalf(int value, out int half) => (half = value / 2) * 2 == value;

    [Exposed] public static void Fail(string why) => throw new InvalidOperationException(why);
}

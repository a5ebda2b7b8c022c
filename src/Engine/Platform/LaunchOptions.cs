using System.Globalization;

namespace Engine.Platform;

/// <summary>The engine's command line options.</summary>
public sealed record LaunchOptions
{
    /// <summary>Whether to render without a display.</summary>
    public bool Headless { get; init; }

    /// <summary>The number of frames after which the program ends; 0 for no limit.</summary>
    public int Frames { get; init; }

    /// <summary>The path for a screenshot of the last frame, or null.</summary>
    public string? Shot { get; init; }

    public int Width { get; init; } = 1334;

    public int Height { get; init; } = 750;

    /// <summary>The index of the quality level for this run; null for the one that the player has chosen.</summary>
    public int? Quality { get; init; }

    /// <summary>The remaining arguments, for the game to interpret.</summary>
    public IReadOnlyList<string> ForGame { get; init; } = [];

    /// <summary>Parses the command line. Throws an <see cref="ArgumentException"/> with a message for the player when a value is invalid.</summary>
    public static LaunchOptions Parse(params ReadOnlySpan<string> arguments)
    {
        var options = new LaunchOptions();
        var forGame = new List<string>();
        for (int i = 0; i < arguments.Length; i++)
        {
            switch (arguments[i])
            {
                case "--headless":
                    options = options with { Headless = true };
                    break;
                case "--frames":
                    options = options with { Frames = Number(Next(arguments, ref i), "--frames 600") };
                    break;
                case "--shot":
                    options = options with { Shot = Path.GetFullPath(Next(arguments, ref i)) };
                    break;
                case "--size":
                    string[] sides = Next(arguments, ref i).Split('x');
                    if (sides.Length != 2) throw new ArgumentException("--size needs a width and a height, like --size 1334x750");
                    options = options with { Width = Number(sides[0], "--size 1334x750"), Height = Number(sides[1], "--size 1334x750") };
                    break;
                case "--quality":
                    options = options with { Quality = Platform.Quality.Find(Next(arguments, ref i)) };
                    break;
                default:
                    forGame.Add(arguments[i]);
                    break;
            }
        }

        return options with { ForGame = forGame };
    }

    private static string Next(ReadOnlySpan<string> arguments, ref int at) =>
        ++at < arguments.Length ? arguments[at] : throw new ArgumentException($"{arguments[at - 1]} needs a value");

    private static int Number(string text, string example) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int number) && number is > 0 and < 100_000_000
            ? number
            : throw new ArgumentException($"\"{text}\" is not a valid number here; write it like {example}");
}

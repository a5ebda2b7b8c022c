using System.Globalization;

namespace Engine.Maths;

/// <summary>Formats numbers for tables, reports and files: independent of the system's language, without meaningless digits.</summary>
public static class InvariantNumbers
{
    /// <summary>Formats a number with at most seven significant digits, which is what a float can hold: 0.1, not 0.100000001.</summary>
    public static string Text(float value) => value.ToString("G7", CultureInfo.InvariantCulture);

    /// <summary>Formats a number with at most fifteen significant digits.</summary>
    public static string Text(double value) => value.ToString("G15", CultureInfo.InvariantCulture);
}

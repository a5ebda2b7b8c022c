using System.Globalization;

namespace Engine.Maths;

/// <summary>Numbers as text for tables, reports and files: the same on every machine, with no digits that mean nothing.</summary>
public static class InvariantNumbers
{
    /// <summary>At most seven significant digits, which is what a float can hold: 0.1, not 0.100000001.</summary>
    public static string Text(float value) => value.ToString("G7", CultureInfo.InvariantCulture);

    /// <summary>At most fifteen significant digits.</summary>
    public static string Text(double value) => value.ToString("G15", CultureInfo.InvariantCulture);
}

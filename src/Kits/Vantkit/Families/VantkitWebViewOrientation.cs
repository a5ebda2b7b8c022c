namespace Nimbrel.Vantkit;

/// <summary>The screen orientation of a web page.</summary>
public enum VantkitWebViewOrientation
{
    Auto = 1,
    Portrait = 2,
    Landscape = 3,
}

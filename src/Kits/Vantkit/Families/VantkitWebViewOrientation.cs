namespace Nimbrel.Vantkit;

/// <summary>How a web page lies on the screen.</summary>
public enum VantkitWebViewOrientation
{
    Auto = 1,
    Portrait = 2,
    Landscape = 3,
}

using Engine.Animation;
using Engine.Assets;

namespace Startup;

/// <summary>Shows the name of the game while its code is loaded and compiled.</summary>
public sealed class SplashVideo : Behaviour
{
    private const string Template = "InitScene/Prefabs/Splash";

    /// <summary>In seconds, however long its movement takes.</summary>
    private const double Length = 2;

    /// <summary>A screen with such a diagonal is a tablet's.</summary>
    private const float TabletInches = 7;

    private double end;

    /// <summary>Whether the device counts as a tablet.</summary>
    [Runtime] public bool bIsTablet;

    public bool IsOver => Time.UnscaledTime >= end;

    /// <summary>Begins to show it. Null when nobody would see it.</summary>
    public static SplashVideo? Begin() =>
        Application.Options.Headless || AssetStore.LoadBuiltIn<GameObject>(Template) is not { } template ? null : GameObject.Instantiate(template).GetComponent<SplashVideo>();

    public static bool IsTablet(float width, float height, float dotsPerInch) => dotsPerInch > 0 && new Vector2(width, height).Length() / dotsPerInch >= TabletInches;

    protected override void OnAdded()
    {
        bIsTablet = IsTablet(Screen.Width, Screen.Height, Screen.DotsPerInch);
        end = Time.UnscaledTime + Length;
        GetComponent<ClipPlayer>().OrNull()?.Play();
    }
}

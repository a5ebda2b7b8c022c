using Engine.Animation;
using Engine.Assets;
using Engine.UI;

namespace Startup;

/// <summary>The splash screen with the name of the game, shown while its code is loaded and compiled.</summary>
public sealed class SplashVideo : Behaviour
{
    private const string Template = "InitScene/Prefabs/Splash";

    /// <summary>The minimum duration in seconds, regardless of the animation's length.</summary>
    private const double Length = 2;

    /// <summary>The diagonal in inches from which a screen counts as that of a tablet.</summary>
    private const float TabletInches = 7;

    private double end;

    /// <summary>Whether the device counts as a tablet, by the size of its screen. Nothing reads it.</summary>
    [Runtime] public bool bIsTablet;

    public bool IsOver => Time.UnscaledTime >= end;

    /// <summary>Shows the splash screen and returns it. Null when the game runs without a window, or has no splash screen.</summary>
    public static SplashVideo? Begin() =>
        Application.Options.Headless || AssetStore.LoadBuiltIn<GameObject>(Template) is not { } template ? null : GameObject.Instantiate(template).GetComponent<SplashVideo>();

    public static bool IsTablet(float width, float height, float dotsPerInch) => dotsPerInch > 0 && new Vector2(width, height).Length() / dotsPerInch >= TabletInches;

    protected override void OnAdded()
    {
        bIsTablet = IsTablet(Screen.Width, Screen.Height, Screen.DotsPerInch);
        end = Time.UnscaledTime + Length;
        if (GetComponent<CanvasScaler>().OrNull() is { } scaler) CanvasFit.Apply(scaler, new Vector2(Screen.Width, Screen.Height));
        GetComponent<ClipPlayer>().OrNull()?.Play();
    }
}

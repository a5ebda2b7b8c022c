using Engine.UI.Fonts;
using KX.Core;

namespace KX.Utility;

/// <summary>A text in the world whose mesh is made at most once a frame, however much of it changes.</summary>
[Exposed]
public class CSLabel : CSOutlineLabel
{
    private static Action<Font>? rebuilt;

    static CSLabel()
    {
        Font.TextureRebuilt += static font => rebuilt?.Invoke(font);
        Facade.Over += static () => rebuilt = null;
    }

    /// <summary>Tells when the glyphs of a font have moved on their texture.</summary>
    [Exposed] public static void RegFontRebuild(Action<Font> callback) => rebuilt += callback;

    [Exposed] public static void UnRegFontRebuild(Action<Font> callback) => rebuilt -= callback;

    protected override void OnLateFrame()
    {
        if (IsApplyFill) Fill();
    }
}

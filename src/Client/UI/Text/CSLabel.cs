using Engine.UI.Fonts;
using KX.Core;

namespace KX.Utility;

/// <summary>A text in the world that updates its mesh by itself, in each frame in which <see cref="CSOutlineLabel.IsApplyFill"/> is set.</summary>
[Exposed]
public class CSLabel : CSOutlineLabel
{
    private static Action<Font>? rebuilt;

    static CSLabel()
    {
        Font.TextureRebuilt += static font => rebuilt?.Invoke(font);
        Facade.Over += static () => rebuilt = null;
    }

    /// <summary>Subscribes to the event that the glyphs of a font have moved in its texture.</summary>
    [Exposed] public static void RegFontRebuild(Action<Font> callback) => rebuilt += callback;

    [Exposed] public static void UnRegFontRebuild(Action<Font> callback) => rebuilt -= callback;

    protected override void OnLateFrame()
    {
        if (IsApplyFill) Fill();
    }
}

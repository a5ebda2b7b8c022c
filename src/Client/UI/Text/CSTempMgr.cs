using Engine.UI.Fonts;

namespace KX.Utility;

/// <summary>
/// Notifies scripts when the glyphs of <see cref="font"/> have moved in its texture. Its object survives scene changes.
/// </summary>
[Exposed]
public class CSTempMgr : Behaviour
{
    private Action? rebuilt;

    [Exposed] public Font? font;

    [Exposed] public static CSTempMgr? Instance { get; private set; }

    [Exposed] public void RegFontRebuild(Action callback) => rebuilt += callback;

    [Exposed] public void UnRegFontRebuild(Action callback) => rebuilt -= callback;

    [Exposed] public void Clear() => CSOutlineLabel.Clear();

    protected override void OnAdded()
    {
        Instance = this;
        GameObject.KeepAcrossScenes(GameObject);
        Font.TextureRebuilt += OnTextureRebuilt;
    }

    protected override void OnDestroy()
    {
        Font.TextureRebuilt -= OnTextureRebuilt;
        if (Instance == this) Instance = null;
    }

    private void OnTextureRebuilt(Font changed)
    {
        if (changed == font) rebuilt?.Invoke();
    }
}

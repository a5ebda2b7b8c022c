using System.Collections;
using Engine.Assets;
using Engine.UI;
using KX.Const;
using KX.Core;

namespace KX.Manager;

/// <summary>Owns the interface: its canvases and its panels.</summary>
[Exposed]
public class UIManager : View
{
    private readonly List<Canvas> canvases = [];
    private Canvas? rootCanvas;

    /// <summary>The canvas that carries everything on the screen. It is made when it is first asked for, and outlives the scenes.</summary>
    [Exposed]
    public Canvas uiRootCanvas
    {
        get
        {
            if (!rootCanvas) rootCanvas = MakeRootCanvas();
            return rootCanvas!;
        }
    }

    /// <summary>Takes the logo away that the first scene may show until the launcher is there.</summary>
    public IEnumerator DelayDestroyLogo()
    {
        yield return WaitEndOfFrame.Instance;
        EngineObject.DestroyNow(GameObject.Find("InitLogo"));
    }

    /// <summary>Shows nothing but what tells of the loading, while a level comes.</summary>
    public void HideChildCanvasInLoading()
    {
        if (canvases.Count == 0) uiRootCanvas.GetComponentsInChildren(canvases);
        ShowCanvases(false);
    }

    public void ShowChildCanvasAfterLoading() => ShowCanvases(true);

    private void ShowCanvases(bool shown)
    {
        foreach (var canvas in canvases)
            if (canvas && canvas.GameObject.Name != "Loading") canvas.Enabled = shown;
    }

    public void InitUIPool()
    {
    }

    /// <summary>Takes a panel away for good.</summary>
    [Exposed] public void DestroyUIView(UIView view) => EngineObject.Destroy(view.GameObject);

    private static Canvas MakeRootCanvas()
    {
        var template = AssetStore.LoadBuiltIn<GameObject>(GameConst.ROOT_CANVAS_PREFAB)
            ?? throw new FileNotFoundException($"The game lacks its file {GameConst.ROOT_CANVAS_PREFAB}. Install it anew.");
        var root = GameObject.Instantiate(template);
        GameObject.KeepAcrossScenes(root);
        return root.GetComponent<Canvas>()!;
    }
}

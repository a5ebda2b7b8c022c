using Engine.UI;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>
/// The layers of the interface: canvases that contain the panels. The script table "UIConst.UI_LAYERS" contains their names and sorting
/// orders.
/// </summary>
internal sealed class InterfaceLayers
{
    private readonly Dictionary<string, Transform> layers = [];

    public Transform? Find(string name) => layers.GetValueOrDefault(name).OrNull();

    /// <summary>Creates the layers below the root canvas, unless they exist already.</summary>
    public void Build(Canvas root)
    {
        if (layers.Count > 0) return;
        using var list = Facade.GetManager<LuaManager>().GetLuaTable("UIConst.UI_LAYERS");
        if (list is null)
        {
            GameLog.LogError("The scripts don't define UIConst.UI_LAYERS: without layers, no panel can be opened.");
            return;
        }

        for (int i = 1; i <= list.Length; i++)
        {
            using var layer = list.Get<LuaTable>(i)!;
            string name = layer.Get(1, "");
            layers[name] = Create(name, layer.Get(3, 0), root);
        }
    }

    private static RectTransform Create(string name, int order, Canvas root)
    {
        var layer = new GameObject(name) { Layer = root.GameObject.Layer };
        var rect = layer.AddComponent<RectTransform>();
        rect.SetParent(root.Transform, keepWorldPlacement: false);
        rect.Stretch();
        var canvas = layer.AddComponent<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingOrder = order;
        return rect;
    }
}

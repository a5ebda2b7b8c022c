using System.Collections;
using Engine.UI;
using Framework;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// How the copy of a panel comes to be, and how it goes.
public partial class UIManager
{
    /// <summary>The layers of the screen, which the scripts name and order; null until the first panel is opened.</summary>
    private Dictionary<string, Transform>? parentUIPrefabs;

    // ---- Layers ----------------------------------------------------------------------------------------------

    [Exposed] public Transform? GetParentPrefab(string layer) => parentUIPrefabs?.GetValueOrDefault(layer);

    private void InitParentPrefab()
    {
        if (parentUIPrefabs is not null) return;
        using var layers = Facade.GetManager<LuaManager>().GetLuaTable("UIConst.UI_LAYERS");
        if (layers is null)
        {
            GameLog.LogError(TAG, "The scripts have no list UIConst.UI_LAYERS: panels have nowhere to lie.");
            return;
        }

        parentUIPrefabs = [];
        for (int i = 1; i <= layers.Length; i++)
        {
            using var layer = layers.Get<LuaTable>(i)!;
            string name = layer.Get(1, "");
            parentUIPrefabs[name] = CreateLayer(name, layer.Get(3, 0));
        }
    }

    private RectTransform CreateLayer(string name, int order)
    {
        var layer = new GameObject(name) { Layer = uiRootCanvas.GameObject.Layer };
        var rect = layer.AddComponent<RectTransform>();
        rect.SetParent(uiRootCanvas.Transform, keepWorldPlacement: false);
        rect.Stretch();
        var canvas = layer.AddComponent<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingOrder = order;
        return rect;
    }

    // ---- Panels ----------------------------------------------------------------------------------------------

    private static bool IsOpeningTimed => GameSettings.OfClient?.Get("enableUIPanelOpenTimeCheck", false) ?? false;

    private IEnumerator OpenPanelIns(UIInfo info)
    {
        double start = Time.RealTime;
        string path = Facade.GetManager<ResourcesManager>().handler.GetPanelBundleName(info.Panel);
        var request = Facade.GetManager<ResourcesManager>().LoadAssetAsync(path, true);
        yield return request;
        if (IsOpeningTimed) LogTime($"{info.Panel} load: ", start);

        var instance = InsObj(request.gameObject);
        // Closing the panel lets go of the template, so that it is free when nobody shows it any more.
        if (instance) DisposeOnDestroy.Add(instance, request);
        else request.Dispose();
        InstantiatePanel(instance, info);
    }

    private void InstantiatePanel(GameObject? instance, UIInfo info)
    {
        double start = Time.RealTime;
        if (Prepare(instance, info) is not { } view)
        {
            EngineObject.Destroy(instance);
            info.Failed?.Invoke();
            return;
        }

        if (IsOpeningTimed) LogTime($"{info.Panel} Instantiate: ", start);
        using var scope = new ProfilerEx.Scope("panel onCreate, onShow", info.Panel);
        info.ActionAfterOpen?.Invoke(view, info.OpenType, info.Layer);
    }

    /// <summary>Puts a copy on its layer, and gives it what drives it.</summary>
    private UIView? Prepare(GameObject? instance, UIInfo info)
    {
        using var scope = new ProfilerEx.Scope("Instantiate and AddChild Panel", info.Panel);
        if (!instance)
        {
            GameLog.LogError(TAG, $"There is no panel {info.Panel}.");
            return null;
        }

        if (GetParentPrefab(info.Layer) is not { } layer)
        {
            GameLog.LogError(TAG, $"{info.Panel} can't be opened: there is no layer {info.Layer}.");
            return null;
        }

        UIView view = instance.Name == MessageBoxName ? instance.GetOrAddComponent<MessageBox>() : instance.GetOrAddComponent<LuaUIView>();
        instance.Transform.SetParent(layer, keepWorldPlacement: false);
        return view;
    }

    private static void LogTime(string what, double start) => GameLog.LogError($"{what}{(Time.RealTime - start) * 1000:0.0} ms");

    // ---- Copies ----------------------------------------------------------------------------------------------

    /// <summary>Gives a copy of a template by its path, out of its pool if there is one.</summary>
    /// <param name="batch">Without a meaning any more.</param>
    [Exposed]
    public GameObject? Instantiate(string path, bool batch, bool active)
    {
        string key = path.ToLowerInvariant();
        var instance = IsPooled(key) ? TakeFromPool(key) : ResourceManager.Instantiate(path);
        if (instance && active) instance.SetActive(true);
        return instance;
    }

    /// <summary>Copies a template that somebody else holds.</summary>
    [Exposed]
    public GameObject? InsObj(GameObject? template)
    {
        if (!template) return null;
        template.SetActive(true);
        return GameObject.Instantiate(template);
    }

    /// <summary>Gives an object back to its pool, once, or destroys it.</summary>
    [Exposed]
    public void Destroy(GameObject? go)
    {
        if (!go) return;
        if (go.GetComponent<UICacheMark>() is not { } mark || !IsPooled(mark.path)) EngineObject.Destroy(go);
        else if (mark.state == UIPoolState.Spawned) GiveBack(go, mark);
    }
}

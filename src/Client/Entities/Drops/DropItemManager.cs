using Engine.Physics;
using Framework;
using KX.Core;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Creates and removes dropped items in the world, as scripts request.</summary>
[Exposed]
public class DropItemManager : View
{
    private const string DROP_ITEM_NAME = "DropItem";
    private const int TriggerType = 22;

    // ---- Events ----------------------------------------------------------------------------------------------

    /// <summary>Raised with the item's id when scripts have to remove its name plate.</summary>
    [Exposed] public Action<string>? OnDestroyTopLogo { get; set; }

    /// <summary>Raised with the item's id when it has reached its target, before it is removed.</summary>
    [Exposed] public Action<string>? OnDestroyModel { get; set; }

    /// <summary>Raised with the item's id when it has come to rest and can be picked up.</summary>
    [Exposed] public Action<string>? OnItemPickAvailable { get; set; }

    /// <summary>Where items drop from if scripts give no start position; by default the hero's transform.</summary>
    [Exposed] public Transform? positionRoot { get => field.OrNull() ?? HeroTransforms.Agent; set; }

    // ---- Creation --------------------------------------------------------------------------------------------

    /// <summary>Drops an item.</summary>
    /// <param name="table">
    /// Among others "gbId" (the item's id on the server), "modelId", "startPosition", "endPosition", and "radius" and "height" of the pickup area in
    /// metres.
    /// </param>
    /// <returns>The item's transform, by which the other methods identify it; null if its prefab can't be loaded.</returns>
    [Exposed]
    public Transform? CreateDropItem(LuaTable table)
    {
        if (SpawnModel(DROP_ITEM_NAME, $"adapter/actors/{DROP_ITEM_NAME}.prefab") is not { } drop) return null;
        drop.LocalPosition = table.Get("startPosition", positionRoot.OrNull()?.Position ?? default);
        var view = drop.GameObject.GetOrAddComponent<DropItemView>();
        var end = table.Get("endPosition", Vector3.Zero);
        view.SetEndPosition(table.Get("isFixedEnd", false), end.X, end.Y, end.Z);
        view.SetSpawnAni(table.Get("spawnAni", "spawn"));
        view.hideModel = table.Get("hideModel", false);
        AddModel(view, table);
        view.groundFx = AddLight(drop, table.Get("quality", 1), table.Get("extraAttribute", false));
        Start(view, table.Get("gbId", "0"), table.Get("triggerType", TriggerType), table.Get("radius", 0.2f), table.Get("height", 0.5f), table.Get("showType", 0));
        return drop;
    }

    /// <summary>
    /// Drops an object that scripts have created. Its child "Collider" becomes the trigger for the pickup, with a radius and height in metres.
    /// </summary>
    /// <param name="gbId">The item's id on the server.</param>
    /// <param name="showType">A value of <see cref="DropType"/>.</param>
    [Exposed]
    public void RegisterDropTrigger(Transform drop, string gbId, float radius, float height, int showType) =>
        Start(drop.GameObject.GetOrAddComponent<DropItemView>(), gbId, TriggerType, radius, height, showType);

    private void Start(DropItemView view, string gbId, int triggerType, float radius, float height, int showType)
    {
        (view.gbId, view.target) = (gbId, HeroTransforms.Agent);
        AddTrigger(view, triggerType, radius, height);
        Subscribe(view);
        view.StartDrop(showType);
    }

    private static void AddTrigger(DropItemView view, int type, float radius, float height)
    {
        if (view.Transform.Find("Collider") is not { } place) return;
        if (place.GetComponent<CapsuleCollider>() is { } space) (space.Radius, space.Height) = (radius, height);
        place.GameObject.GetOrAddComponent<TriggerView>().SetTrigger(long.TryParse(view.gbId, out long id) ? id : 0, type);
        place.GameObject.SetActive(true);
        view.triggerFx = place;
    }

    private void AddModel(DropItemView view, LuaTable table)
    {
        string modId = table.Get("modelId", "21002"), equipType = table.Get("equipType", ""), career = table.Get("career", "");
        var (folder, name) = (table.Get("modelRoute", 1), equipType) switch
        {
            (not 1, _) => ($"item/{modId}", modId),
            (_, "") => ($"character/{modId}", $"{modId}_skeleton"),
            _ => ($"character/{career}", $"{career}_{modId}_{equipType}_ui"),
        };
        view.modelId = int.TryParse(modId, out int number) ? number : 0;
        view.model = InitDropPart(name, $"{folder}/prefabs/{name}.prefab", view.Transform, !view.hideModel);
        if (!view.model) return;
        view.model.LocalScale = table.Get("scale", Vector3.One);
        view.model.LocalEulerAngles = table.Get("rotation", Vector3.Zero);
        view.model.LocalPosition = table.Get("modelPosition", Vector3.Zero);
    }

    /// <summary>Adds the light effect for the item's quality, which stays hidden until the item has come to rest.</summary>
    /// <param name="extraAttribute">Whether an item of the lowest quality gets the blue light instead of the white one.</param>
    private Transform? AddLight(Transform drop, int quality, bool extraAttribute)
    {
        string name = "Eff_diaoluo_" + quality switch
        {
            <= 1 when extraAttribute => "lan",
            2 => "lv",
            3 => "zi",
            4 => "cheng",
            5 => "hong",
            _ => "bai",
        };
        return InitDropPart(name, $"effect/scene/{name}.prefab", drop, active: false);
    }

    // ---- Pickup and removal ----------------------------------------------------------------------------------

    /// <summary>Lets the item fly to its target, which is the hero unless scripts have set another one.</summary>
    [Exposed] public void PickUpDropItem(Transform? drop) => ViewOf(drop)?.PickUp();

    [Exposed]
    public void DestroyDropItem(Transform? drop)
    {
        if (ViewOf(drop) is { } view) OnItemDisappear(view);
    }

    [Exposed]
    public void SetDropModelState(Transform? drop, bool hidden)
    {
        if (ViewOf(drop) is not { } view) return;
        view.hideModel = hidden;
        SetDropPartActive(view.model, !hidden);
        SetDropPartActive(view.groundFx, !hidden);
    }

    [Exposed]
    public void AddToplogo(Transform? drop, View? topLogo)
    {
        if (ViewOf(drop) is { } view) view.toplogo = topLogo;
    }

    private void Subscribe(DropItemView view)
    {
        view.OnStayGround -= OnStayGround;
        view.OnStartFollow -= OnStartFollowTarget;
        view.OnAcquire -= OnAquireItem;
        view.OnDisappear -= OnItemDisappear;
        view.OnStayGround += OnStayGround;
        view.OnStartFollow += OnStartFollowTarget;
        view.OnAcquire += OnAquireItem;
        view.OnDisappear += OnItemDisappear;
    }

    private void OnStayGround(DropItemView view)
    {
        SetDropPartActive(view.groundFx, !view.hideModel);
        OnItemPickAvailable?.Invoke(view.gbId);
    }

    private void OnStartFollowTarget(DropItemView view)
    {
        DespawnModel(view.groundFx);
        DespawnModel(view.model);
        (view.groundFx, view.model, view.toplogo) = (null, null, null);
        SetDropPartActive(view.triggerFx, false);
        SetDropPartActive(view.followFx, !view.hideModel);
        OnDestroyTopLogo?.Invoke(view.gbId);
    }

    private void OnAquireItem(DropItemView view)
    {
        if (view.IsRemoving) return;
        view.IsRemoving = true;
        OnDestroyModel?.Invoke(view.gbId);
        Remove(view);
    }

    private void OnItemDisappear(DropItemView view)
    {
        if (view.IsRemoving) return;
        view.IsRemoving = true;
        view.toplogo = null;
        OnDestroyTopLogo?.Invoke(view.gbId);
        Remove(view);
    }

    private void Remove(DropItemView view)
    {
        DespawnModel(view.groundFx);
        DespawnModel(view.followFx);
        DespawnModel(view.model);
        (view.groundFx, view.followFx, view.model) = (null, null, null);
        // The component has values that scripts have set, which the next item from the pool must not get.
        var drop = view.Transform;
        EngineObject.DestroyNow(view);
        DespawnModel(drop);
    }

    private static DropItemView? ViewOf(Transform? drop) => drop.OrNull()?.GetComponent<DropItemView>();

    // ---- Parts of an item ------------------------------------------------------------------------------------

    /// <summary>Attaches a copy of a prefab, such as an effect, to an item. Returns null if the prefab can't be loaded.</summary>
    /// <param name="active">Whether the copy is visible at once.</param>
    [Exposed]
    public Transform? InitDropPart(string assetName, string assetPath, Transform parent, bool active)
    {
        if (SpawnModel(assetName, assetPath) is not { } part)
        {
            GameLog.LogError($"***注意，InitDropPart实例化掉落物失败，assetname：{assetName} assetPath:{assetPath}");
            return null;
        }

        part.SetParent(parent);
        (part.LocalPosition, part.LocalRotation) = (default, Quaternion.Identity);
        SetDropPartActive(part, active);
        return part;
    }

    [Exposed]
    public Transform? SpawnModel(string assetName, string assetPath)
    {
        if (ResourceManager.Instantiate(assetPath, default, Quaternion.Identity) is not { } made)
        {
            GameLog.LogError("Load dropItem failed! " + assetName);
            return null;
        }

        made.Transform.LocalScale = Vector3.One;
        return made.Transform;
    }

    private static void SetDropPartActive(Transform? part, bool active) => part.OrNull()?.GameObject.SetActive(active);

    private static void DespawnModel(Transform? part) => ResourceManager.Recycle(part.OrNull()?.GameObject);
}

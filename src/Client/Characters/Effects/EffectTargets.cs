using KX.Core;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>Passes the targets and sources in an effect's Lua table to its components, such as links and projectiles.</summary>
internal static class EffectTargets
{
    private static readonly List<ZhangXinLeiBase> links = [];
    private static readonly List<EffectSelfMoveBase> projectiles = [];
    private static readonly List<Xifengci_Lei> skins = [];
    private static readonly List<YouhunCtrl> souls = [];
    private static readonly List<BezierPathCtrl> throws = [];
    private static readonly List<ParticleFly> particles = [];

    /// <summary>Sets the targets of all components of an effect that has just started.</summary>
    /// <param name="isPlaying">Returns whether the effect still plays. After its end, another entity may use its pooled object.</param>
    public static void Apply(Transform effect, LuaTable table, EffectView view, Func<bool> isPlaying)
    {
        if (effect.GetComponentInChildren<ITargetedEffect>(includeInactive: true) is null) return;
        SetLinkEnds(effect, table);
        ShowWeaponCopies(effect, table, view, isPlaying);
        SetProjectileTargets(effect, table);
        SetEmittingMesh(effect, view);
        SetSoulTargets(effect, table);
        LaunchThrown(effect, table);
        SetParticleTarget(effect, table, view);
    }

    // ---- Bones -----------------------------------------------------------------------------------------------

    /// <summary>
    /// Returns the first bone that exists, or else the entity's <see cref="IModelOwner.positionAgent"/>; null without an entity. If a loaded skeleton
    /// has none of the bones, logs the first.
    /// </summary>
    /// <param name="equipId">The index of the weapon's equipment slot, or <see cref="OwnBones"/>.</param>
    private static Transform? FindBone(IModelOwner? owner, int equipId, params ReadOnlySpan<string> names)
    {
        if (owner is null) return null;
        string? missing = null;
        foreach (string name in names)
        {
            if (name.Length == 0) continue;
            bool isOfWeapon = MountPoints.IsWeaponBone(name) && equipId != OwnBones;
            var bone = isOfWeapon ? owner.GetWeaponBoneByEquipId(equipId, name) : owner.GetBone(name);
            if (bone) return bone;
            // Nobody has asked for the default bone, and a weapon may not be loaded yet.
            if (!isOfWeapon && name != MountPoints.Default) missing ??= name;
        }

        if (missing is not null && owner.skeletonView.OrNull()?.skeletonRoot.OrNull() is { } skeleton) MissingNames.Report("bone", missing, skeleton.GameObject.Name);
        return owner.positionAgent;
    }

    /// <summary>The slot index for the entity's own bones, not those of a weapon.</summary>
    private const int OwnBones = -1;

    // ---- Types of components ---------------------------------------------------------------------------------

    private static void SetLinkEnds(Transform effect, LuaTable table)
    {
        var found = FindComponents(effect, links);
        if (found.Count == 0) return;
        var info = table.Get<LuaTable>("zhangxinleiInfo");
        var (start, target) = (info?.Get<IModelOwner>("start"), info?.Get<IModelOwner>("target"));
        foreach (var link in found)
        {
            link.start = FindBone(start, link.equipId, link.startBoneName, link.defaultStartBoneName, MountPoints.Default);
            link.target = FindBone(target, link.equipId, link.targetBoneName, link.defaultTargetBoneName, MountPoints.Default);
        }
    }

    private static void SetProjectileTargets(Transform effect, LuaTable table)
    {
        var found = FindComponents(effect, projectiles);
        if (found.Count == 0) return;
        var target = table.Get<IModelOwner>("EffectSelfMoveBaseTarget");
        foreach (var projectile in found)
        {
            if (target is not null)
                projectile.target = projectile.isOpenFindBone ? FindBone(target, OwnBones, projectile.targetBoneName, projectile.defaultTargetBoneName, MountPoints.Default) : target.positionAgent;
            projectile.getMapHeightFunc = groundHeight;
        }
    }

    private static readonly Func<float, float, float, float> groundHeight = static (x, y, z) => MapCfgMgr.current.OrNull()?.GetHeight(x, y, z) ?? y;

    private static void SetEmittingMesh(Transform effect, EffectView view)
    {
        var found = FindComponents(effect, skins);
        if (found.Count == 0 || view.GetComponentInParent<IModelOwner>()?.modelView.OrNull() is not { } model) return;
        foreach (var skin in found) model.RegisterXiFengCiLeiMesh(skin, model.isAvatarModel);
    }

    private static void SetSoulTargets(Transform effect, LuaTable table)
    {
        var found = FindComponents(effect, souls);
        if (found.Count == 0 || table.Get<LuaTable>("youhunInfo") is not { } info) return;
        var target = info.Get<IModelOwner>("target");
        foreach (var soul in found)
        {
            if (target is not null) soul.target = FindBone(target, OwnBones, soul.startBoneName);
            soul.isOpen = true;
        }
    }

    private static void LaunchThrown(Transform effect, LuaTable table)
    {
        var found = FindComponents(effect, throws);
        if (found.Count == 0 || table.Get<LuaTable>("bezierPathInfo") is not { } info) return;
        var (target, place) = (info.Get<IModelOwner>("target"), info.Get<LuaTable>("targetPos"));
        foreach (var thrown in found)
        {
            if (target is not null)
            {
                thrown.target = target.positionAgent;
            }
            else if (place is not null)
            {
                thrown.target = null;
                thrown.targetPos = new Vector3(place.Get("x", 0f), place.Get("y", 0f), place.Get("z", 0f));
            }

            thrown.SetFly();
        }
    }

    /// <summary>Sets target, speed and delay of an effect's flying particles. Called again when scripts change them during the effect.</summary>
    public static void SetParticleTarget(Transform effect, LuaTable table, EffectView view)
    {
        var found = FindComponents(effect, particles);
        if (found.Count == 0) return;
        var target = table.Get<Transform>("flyTarget");
        if (table.Get("flyToSelf", false)) target = view.FindBone(table.Get("flyBone", "")).OrNull() ?? view.modelRoot;
        foreach (var fly in found)
        {
            fly.targetTransform = target;
            fly.targetPosition = table.Get("flyPosition", Vector3.Zero);
            fly.positionOffset = fly.Transform.InverseTransformDirection(table.Get("flyOffsetPos", Vector3.Zero));
            fly.speed = table.Get("flySpeed", 0f);
            fly.delay = table.Get("flyDelay", 0f);
        }
    }

    private static void ShowWeaponCopies(Transform effect, LuaTable table, EffectView view, Func<bool> isPlaying)
    {
        if (effect.GetComponentInChildren<PilihuixuanzhanCtrl>() is not { } whirl || table.Get<LuaTable>("pilihuixuanzhanInfo") is not { } info) return;
        effect.LocalScale = new Vector3(info.Get("weaponScale", 1f));
        whirl.isOff = info.Get("isOff", false);
        var (modelId, path) = (info.Get("modelId", 0), info.Get("path", ""));
        if (modelId <= 0 || path.Length == 0) Open(null);
        else if (modelId == whirl.modelId)
        {
            whirl.EnableResetInfo();
            whirl.Open2();
        }
        else LoadWeapon(path, info.Get("isAsync", true), view, isPlaying, Open);

        void Open(GameObject? weapon)
        {
            whirl.EnableResetInfo();
            whirl.Open(weapon ? modelId : 0, weapon);
        }
    }

    private static void LoadWeapon(string path, bool isAsync, EffectView view, Func<bool> isPlaying, Action<GameObject?> open)
    {
        var resources = Facade.GetManager<ResourcesManager>();
        var request = isAsync ? resources.LoadAssetAsync(path) : resources.LoadAsset(path);
        request.AddAction(() =>
        {
            if (!view || !isPlaying() || request.gameObject is not { } template)
            {
                request.Dispose();
                return;
            }

            // The weapon needs the loaded assets until it is destroyed.
            var weapon = GameObject.Instantiate(template, view.Transform);
            DisposeOnDestroy.Add(weapon, request);
            open(weapon);
        });
    }

    /// <summary>Fills a list with the effect's components of one type, also those on inactive objects, and returns it.</summary>
    private static List<T> FindComponents<T>(Transform effect, List<T> into) where T : Behaviour
    {
        into.Clear();
        effect.GameObject.GetComponentsInChildren(into, includeInactive: true);
        return into;
    }
}

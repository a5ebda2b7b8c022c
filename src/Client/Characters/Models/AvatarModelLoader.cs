using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX.Game;

using Slot = ModelSlot<AvatarModelLoadTask>;

/// <summary>Loads the parts of a modular character, and attaches them to its skeleton.</summary>
public class AvatarModelLoader
{
    private const string TAG = "AvatarModelLoader", physiqueKey = "physique", shadowKey = "shadow", headKey = "head", eyeballKey = "eyeball", HP_team_info = "HP_team_info";

    /// <summary>The keys of the body parts. <see cref="AddOtherMat"/> and effects refer to them by their position here, beginning with 1.</summary>
    private static readonly string[] partKeys = ["body", "head", "arm", "leg", "foot"];

    private readonly ModelContext context;
    private readonly Slot physique;
    private readonly Slot shadow;
    private readonly Slot eyeballs;
    private readonly Slot union;
    private readonly Dictionary<string, Slot> parts;

    /// <summary>The slots for effects on body parts, by the name of the bone that holds the effect. Arms, legs and feet have two each.</summary>
    private readonly Dictionary<string, Slot> effects = [];
    private bool isInLoading;
    private bool isCustomVisible = true;
    private bool eyeballMoveActive;
    private FacialView? facialView;
    private FacialTouch? facialTouch;

    /// <summary>A copy of the head's material for <see cref="FacialTouch"/>, which sets a shader keyword on it.</summary>
    private Material? touchMaterial;
    private LookAtView? lookAtView;

    internal AvatarModelLoader(ModelContext context)
    {
        this.context = context;
        physique = new Slot(context, AttachSkeleton);
        shadow = new Slot(context, Bind, PaintShadow);
        eyeballs = new Slot(context, AttachEyes, (_, renderer) => facialView.OrNull()?.PaintEyes(renderer));
        union = new Slot(context, ShowUnion);
        parts = partKeys.ToDictionary(static key => key, _ => new Slot(context, Bind, Paint));
        parts[headKey] = new Slot(context, AttachHead, PaintHead);
        foreach (string key in partKeys)
            for (int i = 0; i < (key is "body" or "head" ? 1 : 2); i++) AddEffect($"HP_Effect_{key}_{i}");

        void AddEffect(string bone) => effects[bone] = new Slot(context, model => AttachToBone(model, bone));
    }

    /// <summary>Raised when the guild emblem is loaded and attached.</summary>
    internal Action? UnionLoaded { get; set; }

    private IEnumerable<Slot> All => [physique, shadow, eyeballs, union, .. parts.Values, .. effects.Values];

    /// <summary>
    /// Loads the skeleton, its animator controller and the body parts in the background. Then calls <see cref="ModelContext.SkeletonLoaded"/>.
    /// </summary>
    public void OnModelChanged(ModelDescription model)
    {
        var info = model.modelInfo!;
        bool isLimited = info.Get("isInlimitPlayerNum", false);
        Request(physique, new AvatarPart(physiqueKey, model.physique));
        if (!model.noAnim) context.AnimatorView.LoadAnimator(model.physique, model.animatorInfo, isItem: false, model.flyAnime);
        foreach (string key in partKeys)
        {
            var part = ReadPart(info, key, model.physique);
            if (isLimited && part is not null) continue;
            Request(parts[key], part);
            RequestEffects(info, part, key);
        }

        Request(shadow, info.Get("enableShadow", true)
            ? new AvatarPart(shadowKey, model.physique) { isInlimitPlayerNum = isLimited, isSceneHaveHigh = info.Get("isSceneHaveHigh", false) }
            : null);
        Request(eyeballs, info.Get(eyeballKey, 0) is not 0 and var eyes ? new AvatarPart(eyeballKey, model.physique, eyes) : null);
        context.Queue.PushAction(() => context.SkeletonLoaded?.Invoke());
        if (info.Get("hasGuild", false) && !isLimited) Request(union, new AvatarPart(HP_team_info, 0) { effect = AvatarPart.Union });
        else DestryUnionModel();
    }

    /// <summary>Hides the model while it is loading. Afterwards it is visible, unless scripts have hidden it.</summary>
    public void SetLoadingState(bool loading)
    {
        isInLoading = loading;
        UpdateVisibility();
    }

    public void SetModelVisible(bool visible)
    {
        isCustomVisible = visible;
        UpdateVisibility();
    }

    public void DestroyAllModel()
    {
        if (physique.Shown is not null) context.UnregisterSkeleton();
        foreach (var slot in All) slot.Discard();
    }

    /// <summary>Releases all models and materials, since the character is destroyed.</summary>
    public void OnDestroy()
    {
        DestroyAllModel();
        foreach (var slot in All) slot.Dispose();
        EngineObject.DestroyNow(touchMaterial);
    }

    /// <summary>Returns the object of a part: "head", "body", "arm", "leg", "foot". Null when it isn't loaded.</summary>
    public GameObject? GetModelObj(string key) => parts.GetValueOrDefault(key)?.Shown?.modelObj.OrNull();

    private void UpdateVisibility()
    {
        foreach (var slot in All) slot.Hide(isInLoading || !isCustomVisible);
    }

    // ---- Requested parts -------------------------------------------------------------------------------------

    private static AvatarPart? ReadPart(LuaTable info, string key, int physique)
    {
        int modelId = info.Get(key, 0);
        if (modelId == 0) return null;
        return new AvatarPart(key, physique, modelId)
        {
            intensifyLv = info.Get<LuaTable>("intensifyLvList")?.Get(key, 0) ?? 0,
            quality = info.Get<LuaTable>("qualityList")?.Get(key, 0) ?? 0,
            addCount = info.Get<LuaTable>("addCountList")?.Get(key, 0) ?? 0,
            isSpecial = info.Get<LuaTable>("specialList")?.Get(key, false) ?? false,
        };
    }

    /// <summary>Requests a body part's effects from the Lua table. Without a part or effects, removes the current ones.</summary>
    private void RequestEffects(LuaTable info, AvatarPart? part, string key)
    {
        const int ownSchool = 2;
        string name = info.Get<LuaTable>("effectEquipNow")?.Get(key, "nil") ?? "nil";
        // School 2 has its own variants of the effects.
        int first = info.Get("school", 99) == ownSchool ? 3 : 1;
        for (int i = 0; i < 2; i++)
        {
            if (!effects.TryGetValue($"HP_Effect_{key}_{i}", out var slot)) continue;
            Request(slot, part is null || name == "nil" ? null : part with { effect = name, modelId = first + i });
        }
    }

    /// <summary>Requests a part for a slot; null empties it. If the slot's model stays the same, only its materials are updated.</summary>
    private static void Request(Slot slot, AvatarPart? part)
    {
        if (part is null && slot.Requested is null && slot.Shown is null) return;
        if (slot.Requested is not { } known || known.Part.bundlePath != part?.bundlePath)
        {
            slot.Request(part is null ? null : new AvatarModelLoadTask(part));
            return;
        }

        bool isNew = known.Part != part;
        known.Part = part;
        if (isNew && slot.Shown == known) slot.UpdateMaterials();
    }

    // ---- Attachment ------------------------------------------------------------------------------------------

    private bool AttachSkeleton(AvatarModelLoadTask model)
    {
        context.AttachSkeleton(model.modelObj!);
        return true;
    }

    /// <summary>Attaches a part and binds its meshes to the skeleton. Returns false if it should have a skinned mesh, but has none.</summary>
    private bool Bind(AvatarModelLoadTask model)
    {
        var piece = model.modelObj!;
        ModelContext.AttachTo(piece.Transform, context.Root.Transform);
        piece.Transform.ChangeLayersRecursively(context.Root.Layer);
        piece.SetActive(true);
        var skins = new List<SkinnedMeshRenderer>();
        piece.GetComponentsInChildren(skins, includeInactive: true);
        foreach (var skin in skins) PartBones.Bind(skin, context.Bones);
        context.Springs.AddBonesOf(piece, model.Part.key, context.Bones);
        if (skins.Count > 0) return true;
        if (!model.Part.isInlimitPlayerNum) return false;

        // The simple shadow is a flat quad without bones.
        piece.Transform.LocalEulerAngles = new Vector3(90, 0, 0);
        return true;
    }

    private bool AttachToBone(AvatarModelLoadTask model, string name)
    {
        if (context.Bones.GetBone(name) is not { } bone)
        {
            GameLog.LogError(TAG, $"Bone {name} not found!");
            return false;
        }

        ModelContext.AttachTo(model.modelObj!.Transform, bone);
        model.modelObj.Transform.ChangeLayersRecursively(context.Root.Layer);
        model.modelObj.SetActive(true);
        return true;
    }

    // ---- Materials -------------------------------------------------------------------------------------------

    private static void Paint(AvatarModelLoadTask model, Renderer renderer)
    {
        var part = model.Part;
        Facade.GetManager<RenderManager>().ChangeIntensifyMaterial(
            renderer, part.physiqueId, part.modelId, part.key, part.intensifyLv, part.quality, true, 0, part.addCount, part.isSpecial, null, false);
    }

    private static void PaintShadow(AvatarModelLoadTask model, Renderer renderer)
    {
        if (!model.Part.isInlimitPlayerNum) renderer.SharedMaterials = [ModelMaterials.LoadShadow(model.Part.isSceneHaveHigh)];
    }

    /// <summary>Adds a material to a body part. It stays when the part's model changes.</summary>
    /// <param name="matResPath">The asset path without ".mat".</param>
    /// <param name="avatarModelPartType">1 body, 2 head, 3 arm, 4 leg, 5 foot.</param>
    public void AddOtherMat(string matResPath, int avatarModelPartType) => Find(avatarModelPartType)?.AddOtherMat(matResPath);

    public void RemoveOtherMat(string matResPath, int avatarModelPartType) => Find(avatarModelPartType)?.RemoveOtherMat(matResPath);

    /// <summary>
    /// Lets an effect emit particles from the mesh of the body part that <see cref="Xifengci_Lei.skinEffShape"/> selects, also after a change of the
    /// part's model.
    /// </summary>
    public void RegisterXiFengCiLeiMesh(Xifengci_Lei lei)
    {
        int part = (int)lei.skinEffShape;
        if (part >= 1 && part <= partKeys.Length) lei.EmitFrom(() => GetModelObj(partKeys[part - 1]));
    }

    private Slot? Find(int avatarModelPartType)
    {
        if (avatarModelPartType > 0 && avatarModelPartType <= partKeys.Length) return parts[partKeys[avatarModelPartType - 1]];
        GameLog.LogError(TAG, $"部位名字类型:{avatarModelPartType},没找到!");
        return null;
    }

    // ---- Face, eyes and guild emblem -------------------------------------------------------------------------

    public void BindFacialView(FacialView? view)
    {
        facialView = view;
        if (!view) return;
        view.Changed = () =>
        {
            parts[headKey].UpdateMaterials();
            eyeballs.UpdateMaterials();
        };
        view.SetFace(GetModelObj(headKey));
        view.Changed();
    }

    public void BindFacialTouch(FacialTouch? picker)
    {
        if (facialTouch)
        {
            facialTouch.Face = null;
            facialTouch.SetFaceMaterial(null);
        }

        facialTouch = picker;
        parts[headKey].UpdateMaterials();
    }

    public void BindLookAtView(LookAtView? view)
    {
        lookAtView = view;
        if (!view) return;
        view.SetAnimator(context.AnimatorView.animatorController);
        view.SetEyeballs(eyeballs.Shown?.modelObj);
    }

    /// <summary>Enables random eye movement, also for eyes that are loaded later.</summary>
    public void SetEyeballRandomMove(bool active)
    {
        eyeballMoveActive = active;
        if (eyeballs.Shown?.modelObj.OrNull()?.GetComponentInChildren<EyeballMove>(includeInactive: true) is { } moves) moves.Enabled = active;
    }

    private bool AttachHead(AvatarModelLoadTask model)
    {
        if (!Bind(model)) return false;
        facialView.OrNull()?.SetFace(model.modelObj);
        return true;
    }

    private bool AttachEyes(AvatarModelLoadTask model)
    {
        if (!AttachToBone(model, "Bip001 Head")) return false;
        lookAtView.OrNull()?.SetEyeballs(model.modelObj);
        SetEyeballRandomMove(eyeballMoveActive);
        return true;
    }

    private void PaintHead(AvatarModelLoadTask model, Renderer renderer)
    {
        Paint(model, renderer);
        facialView.OrNull()?.PaintFace(renderer);
        if (facialTouch && renderer == model.modelObj!.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true)) EnableTouch(facialTouch, renderer);
    }

    private void EnableTouch(FacialTouch touch, Renderer face)
    {
        if (face.SharedMaterial.OrNull() is not { } own) return;
        if (!touchMaterial) touchMaterial = new Material(own);
        (touchMaterial.Shader, touchMaterial.Name) = (own.Shader, own.Name);
        touchMaterial.CopyFrom(own);
        face.SharedMaterial = touchMaterial;
        touch.Face = face;
        touch.SetFaceMaterial(touchMaterial);
    }

    public void ShowUnionIdentification() => union.Shown?.modelObj.OrNull()?.SetActive(true);

    public void DestryUnionModel() => union.Discard();

    private bool ShowUnion(AvatarModelLoadTask model)
    {
        if (!AttachToBone(model, HP_team_info)) return false;
        // Scripts find it by this name.
        model.modelObj!.Name = "unionObj";
        context.Callbacks.Raise(() => UnionLoaded?.Invoke());
        return true;
    }
}

using Engine.Animation;
using Engine.Rendering;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>Loads and attaches the equipment of a character: weapons on the back and in the hand, wings, a pet.</summary>
public class EquipModelLoader
{
    private const int SlotCount = 5;
    private const string TAG = "EquipModelLoader", HP_SPECIAL_MOUNTPOINT = "HP_special_mountpoint", SKILL_LAYER = "SkillLayer", SKILL_BREAK_TRIGGER = "skill_break";

    private readonly ModelContext context;
    private readonly EquipmentSlot[] slots;
    private IModelOwner? owner;
    private bool isVisible = true;
    private bool isInLoading;

    internal EquipModelLoader(ModelContext context)
    {
        this.context = context;
        slots = new EquipmentSlot[SlotCount];
        for (int i = 0; i < SlotCount; i++)
        {
            var slot = slots[i] = new EquipmentSlot();
            slot.First = new ModelSlot<EquipModelLoadTask>(context, model => AttachFirst(slot, model), Paint);
            slot.Second = new ModelSlot<EquipModelLoadTask>(context, model => Attach(slot, model), Paint);
        }
    }

    private enum CarryState
    {
        Normal,
        Skill,
        Special,
    }

    /// <summary>Requests the items of all equipment slots, and attaches those that are loaded already.</summary>
    /// <param name="equips">One table for each slot; slots after the last table stay as they are. Null removes all equipment.</param>
    /// <param name="owner">The entity that wears the equipment; null for a model without one.</param>
    public void InitEquipsModel(LuaTable? equips, IModelOwner? owner)
    {
        this.owner = owner;
        if (equips?.Get("inCombat", false) == true) slots[0].IsActive = slots[1].IsActive = true;
        int scrollLayer = equips?.Get("scrollLayer", 0) ?? 0, count = Math.Min(equips?.Length ?? SlotCount, SlotCount);
        for (int i = 0; i < count; i++)
        {
            var table = equips?.Get<LuaTable>(i + 1);
            if (equips is not null && table is null) GameLog.LogError(TAG, "Equip luaTable null!");
            var equip = table is null ? null : Equip.Read(table, scrollLayer);
            Request(slots[i].First, equip);
            Request(slots[i].Second, equip?.Second);
            Hang(slots[i]);
        }
    }

    public void DestroyAllModel()
    {
        foreach (var slot in slots)
        {
            slot.First.Discard();
            slot.Second.Discard();
        }
    }

    public GameObject? GetEquipWeaponObj(int equipId) => Find(equipId)?.First.Shown?.modelObj.OrNull();

    /// <summary>Returns a bone of an item's own model; null when there is none.</summary>
    /// <param name="equipId">The index of the item's slot.</param>
    public Transform? GetEquipBoneTransformByWeaponId(int equipId, string equipBoneName) => FindPoint(GetEquipWeaponObj(equipId).OrNull()?.Transform, equipBoneName);

    private EquipmentSlot? Find(int equipId) => (uint)equipId < SlotCount ? slots[equipId] : null;

    /// <summary>Requests an item for a slot; null empties it. If the model stays the same, only its materials are updated.</summary>
    private static void Request(ModelSlot<EquipModelLoadTask> slot, Equip? equip)
    {
        if (slot.Requested is not { } known || known.Equip.modelId != equip?.modelId)
        {
            slot.Request(equip is null ? null : new EquipModelLoadTask(equip));
            return;
        }

        known.Equip = equip;
        if (slot.Shown == known) slot.UpdateMaterials();
    }

    /// <summary>Attaches a slot's new item to its normal bone, even if a skill has moved the previous item.</summary>
    private bool AttachFirst(EquipmentSlot slot, EquipModelLoadTask model)
    {
        slot.State = CarryState.Normal;
        return Attach(slot, model);
    }

    private bool Attach(EquipmentSlot slot, EquipModelLoadTask model)
    {
        model.modelObj!.Transform.ChangeLayersRecursively(context.Root.Layer);
        Hang(slot);
        return true;
    }

    private static void Paint(EquipModelLoadTask model, Renderer renderer)
    {
        var equip = model.Equip;
        if (equip.IsAlive) return;
        Facade.GetManager<RenderManager>().ChangeIntensifyMaterial(
            renderer, 0, equip.modelId, "", equip.intensifyLv, equip.quality, true, equip.scrollLayer, equip.addCount, equip.isSpecial, null, false);
    }

    // ---- Attachment ------------------------------------------------------------------------------------------

    /// <summary>Moves the items of an equipment slot to the hands (active), or to where they are carried at rest.</summary>
    public void ChangeEquipState(int equipId, bool active)
    {
        if (Find(equipId) is not { } slot) return;
        slot.IsActive = active;
        Hang(slot);
    }

    public void SkillChangeEquipInfo(int equipId, bool state) => MoveForSkill(equipId, CarryState.Skill, state);

    public void SkillChangeEquipSpecialMountPoint(int equipId, bool state) => MoveForSkill(equipId, CarryState.Special, state);

    public void SetEquipVisible(int equipId, bool active)
    {
        if (Find(equipId) is not { } slot) return;
        slot.IsVisible = active;
        Show(slot);
    }

    public void SetModelVisible(bool visible)
    {
        isVisible = visible;
        foreach (var slot in slots) Show(slot);
    }

    /// <summary>Hides the equipment while the character's model is loading.</summary>
    internal void SetLoadingState(bool loading)
    {
        isInLoading = loading;
        foreach (var slot in slots) Show(slot);
    }

    /// <summary>Attaches all items again, since riding changes the bones for them.</summary>
    internal void ReattachAll()
    {
        foreach (var slot in slots) Hang(slot);
    }

    /// <summary>Moves the first item of a slot to the bone that it uses during a skill, or after it.</summary>
    /// <param name="state">True when the skill begins, false when it ends.</param>
    private void MoveForSkill(int equipId, CarryState carryState, bool state)
    {
        if (Find(equipId) is not { } slot) return;
        slot.State = state ? carryState : CarryState.Normal;
        if (slot.First.Shown is not { } model) return;
        var points = carryState == CarryState.Skill ? model.Equip.Skill : model.Equip.Special;
        if (state || points.Inactive.Length > 0) Hang(slot, model, state ? points.Active : points.Inactive);
        else Hang(slot);
    }

    private void Hang(EquipmentSlot slot)
    {
        if (slot.First.Shown is { } first) Hang(slot, first, PointOf(slot, first.Equip, slot.State));
        // Skills only move the first item of a slot.
        if (slot.Second.Shown is { } second) Hang(slot, second, PointOf(slot, second.Equip, CarryState.Normal));
    }

    private string PointOf(EquipmentSlot slot, Equip equip, CarryState carryState)
    {
        var points = owner is not null && !equip.isWing && MountSeating.IsRiding(owner) ? equip.Riding : carryState switch
        {
            CarryState.Skill => equip.Skill,
            CarryState.Special => equip.Special,
            _ => equip.Normal,
        };
        // Without an inactive bone, the item stays at the active one until the skill ends.
        return slot.IsActive || (carryState != CarryState.Normal && points.Inactive.Length == 0) ? points.Active : points.Inactive;
    }

    private void Hang(EquipmentSlot slot, EquipModelLoadTask model, string point)
    {
        if (model.modelObj.OrNull()?.Transform is not { } piece) return;
        var bone = slot.State == CarryState.Special ? FindPoint(context.Bones.GetBone(HP_SPECIAL_MOUNTPOINT), point) : null;
        bone ??= context.Bones.GetBone(point);
        if (!bone && point.Length > 0) GameLog.LogError(TAG, $"Bone {point} not found!,equipId:{Array.IndexOf(slots, slot)},modelId:{model.Equip.modelId}");
        piece.SetParent(bone.OrNull() ?? context.Root.Transform, keepWorldPlacement: false);
        piece.ResetValue();
        Show(slot, model);
        if (FindPoint(piece, point) is { } offset)
            (piece.LocalScale, piece.LocalRotation, piece.LocalPosition) = (offset.LocalScale, offset.LocalRotation, offset.LocalPosition);
        if (model.Equip.isWing) BindWing(piece.GetComponent<Animator>());
    }

    private void Show(EquipmentSlot slot)
    {
        if (slot.First.Shown is { } first) Show(slot, first);
        if (slot.Second.Shown is { } second) Show(slot, second);
    }

    /// <summary>Updates the visibility of an item. An item that isn't attached to a bone stays hidden.</summary>
    private void Show(EquipmentSlot slot, EquipModelLoadTask model)
    {
        if (model.modelObj.OrNull() is { } piece) piece.SetActive(isVisible && !isInLoading && slot.IsVisible && piece.Transform.Parent != context.Root.Transform);
    }

    private void BindWing(Animator? animator)
    {
        if (owner is null || !animator || owner.wingAnim == animator) return;
        owner.wingAnim = animator;
        var wingOwner = owner;
        context.Callbacks.Raise(() => wingOwner.CallLua("initWingAnimator", LuaValue.From(animator)));
    }

    private static Transform? FindPoint(Transform? root, string name)
    {
        if (!root || name.Length == 0) return null;
        return root.GameObject.Name == name ? root : root.FindDescendant(name);
    }

    // ---- Weapons with animations -----------------------------------------------------------------------------

    public bool JudgeHaveWeaponAnimator() => AnimatorOf(0) || AnimatorOf(1);

    /// <summary>Plays a skill animation of a weapon.</summary>
    /// <param name="transition">The start position within the animation, 0 to 1.</param>
    public void PlayWeaponSkillAnim(string animName, int equipId, float transition, float speed)
    {
        if (AnimatorOf(equipId) is not { Parameters.Count: > 0 } animator) return;
        animator.Speed = speed;
        animator.Play(animName, animator.GetLayerIndex(SKILL_LAYER), transition);
    }

    public void BreakWeaponSkillAnim()
    {
        for (int i = 0; i < 2; i++) PlayWeaponSkillAnim("empty", i, 0, 1);
    }

    public void StopWeaponSkillAnim()
    {
        for (int i = 0; i < 2; i++)
        {
            if (AnimatorOf(i) is not { } animator) continue;
            animator.Speed = 1;
            animator.SetTrigger(SKILL_BREAK_TRIGGER);
        }
    }

    public void SetWeaponAnimTrigger(string paramName, int equipId) => AnimatorOf(equipId)?.SetTrigger(paramName);

    public void SetWeaponAnimFloat(string paramName, float value, int equipId) => AnimatorOf(equipId)?.SetFloat(paramName, value);

    public void SetWeaponAnimInt(string paramName, int value, int equipId) => AnimatorOf(equipId)?.SetInt(paramName, value);

    public void SetWeaponAnimBool(string paramName, bool value, int equipId) => AnimatorOf(equipId)?.SetBool(paramName, value);

    private Animator? AnimatorOf(int equipId) => Find(equipId)?.First.Shown?.weaponAnimator.OrNull();

    /// <summary>An equipment slot: an item, and a second copy of it for the other hand.</summary>
    private sealed class EquipmentSlot
    {
        public ModelSlot<EquipModelLoadTask> First = null!;
        public ModelSlot<EquipModelLoadTask> Second = null!;
        public bool IsActive;
        public bool IsVisible = true;
        public CarryState State;
    }
}

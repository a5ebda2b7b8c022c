/*
 * Passes script calls about an entity's body on to its view components: model, equipment and
 * material calls go to modelView, bone lookups to skeletonView, and animation calls to
 * animatorView. No view is created here. modelView comes with the entity's setup, whereas
 * animatorView is set once a skeleton with an animator has loaded, or by refreshAnimatorView. A
 * call that comes before its view exists is dropped, not queued, so scripts have to repeat it
 * after the load callbacks.
 */
using Engine.Animation;
using KX.Game;
using Scripting;

namespace KX.Entites;

// The members for the entity's model, equipment, animations and materials.
public partial class DisplayEntity
{
    // ---- Model -----------------------------------------------------------------------------------------------

    [Exposed] public virtual void ChangeModel(LuaTable entity) => modelView.OrNull()?.ChangeModel(entity);

    /// <summary>
    /// The result 0 covers two cases, no model view and a view without a simpleModel, so callers
    /// can't tell them apart.
    /// </summary>
    [Exposed] public int GetModelID() => modelView.OrNull()?.simpleModel?.GetSimpleObjModelId() ?? 0;

    /// <summary>
    /// Both levels can be null: the list when there is no model view, and single entries within it.
    /// Check each before use.
    /// </summary>
    [Exposed] public List<GameObject?>? GetPartObjs(int type) => modelView.OrNull()?.GetPartObjs(type);

    /// <summary>
    /// Effects, bone positions and hit heights all look up their bones through this method, so an
    /// override changes where those appear and what they return.
    /// </summary>
    [Exposed] public virtual Transform? GetBone(string boneName) => skeletonView.OrNull()?.GetBone(boneName);

    [Exposed]
    public virtual void SetModelVisible(bool visible)
    {
        modelView.OrNull()?.SetModelVisible(visible);
        // Effects belong to effectView, not to the model view, so they need their own switch.
        // Passing true calls ShowEffect even if the effects were hidden by a separate HideEffect.
        // OnBreakSkill relies on this method to bring back a body that a skill has hidden.
        if (visible) ShowEffect();
        else HideEffect();
    }

    // ---- Equipment -------------------------------------------------------------------------------------------

    [Exposed] public void ChangeEquips(LuaTable? weaponsInfo) => modelView.OrNull()?.ChangeEquipsModel(weaponsInfo);

    [Exposed] public void ChangeEquipState(int equipId, bool state) => modelView.OrNull()?.ChangeEquipState(equipId, state);

    [Exposed] public void SetEquipVisible(int equipId, bool state) => modelView.OrNull()?.SetEquipVisible(equipId, state);

    [Exposed] public void SkillChangeEquipInfo(int equipId, bool state) => modelView.OrNull()?.SkillChangeEquipInfo(equipId, state);

    [Exposed]
    public void SkillChangeEquipSpecialMountPoint(int equipId, bool state) => modelView.OrNull()?.SkillChangeEquipSpecialMountPoint(equipId, state);

    [Exposed] public GameObject? GetEquipWeaponObj(int equipId) => modelView.OrNull()?.GetEquipWeaponObj(equipId);

    /// <summary>
    /// CreateEffectView and refreshEffectView also hand this method to the effect view as its
    /// lookup for weapon bones, so its parameters and nullable result must keep fitting that
    /// callback.
    /// </summary>
    [Exposed] public Transform? GetWeaponBoneByEquipId(int equipId, string weaponBoneName) => modelView.OrNull()?.GetWeaponBoneByEquipId(equipId, weaponBoneName);

    [Exposed] public bool JudgeHaveWeaponAnimator() => modelView.OrNull()?.JudgeHaveWeaponAnimator() ?? false;

    [Exposed]
    public void PlayWeaponSkillAnim(string animName, float transition, float speed, int equipId) =>
        modelView.OrNull()?.PlayWeaponSkillAnim(animName, transition, speed, equipId);

    [Exposed] public void BreakWeaponSkillAnim() => modelView.OrNull()?.BreakWeaponSkillAnim();

    /// <summary>
    /// OnSkillEnd calls this after stopping the body's own skill animation, because weapons are
    /// animated through the model view and not through animatorView.
    /// </summary>
    [Exposed] public void StopWeaponSkillAnim() => modelView.OrNull()?.StopWeaponSkillAnim();

    [Exposed] public void SetWeaponAnimTrigger(string paramName, int equipId) => modelView.OrNull()?.SetWeaponAnimTrigger(paramName, equipId);

    [Exposed]
    public void SetWeaponAnimBool(string paramName, bool value, int equipId) => modelView.OrNull()?.SetWeaponAnimBool(paramName, value, equipId);

    [Exposed]
    public void SetWeaponAnimFloat(string paramName, float value, int equipId) => modelView.OrNull()?.SetWeaponAnimFloat(paramName, value, equipId);

    [Exposed] public void SetWeaponAnimInt(string paramName, int value, int equipId) => modelView.OrNull()?.SetWeaponAnimInt(paramName, value, equipId);

    // ---- Animation -------------------------------------------------------------------------------------------

    [Exposed]
    public void PlaySkillAnim(string skillAnim, float transitionDuration, float speed, bool isTigger) =>
        animatorView.OrNull()?.PlaySkillAnim(skillAnim, transitionDuration, speed, isTigger);

    /// <summary>Replaces the component that plays the entity's animations by one that scripts have created.</summary>
    [Exposed] public void refreshAnimatorView(AnimatorView animatorView) => this.animatorView = animatorView;

    [Exposed] public void PlayAction(string actionName) => animatorView.OrNull()?.PlayState(actionName);

    /// <summary>
    /// OnSkillEnd stops the animation on animatorView directly, so code in an override of this
    /// method doesn't run when a skill ends.
    /// </summary>
    [Exposed] public virtual void StopSkillAnim() => animatorView.OrNull()?.StopSkillAnim();

    [Exposed] public virtual void BreakSkillAnim() => animatorView.OrNull()?.BreakSkillAnim();

    [Exposed] public void ChangeAnimSpeed(float speed) => animatorView.OrNull()?.ChangeAnimSpeed(speed);

    [Exposed] public void SetFlyLayerWeight(float weight) => animatorView.OrNull()?.SetFlyLayerWeight(weight);

    [Exposed] public void SetMountLayerWeight(float weight) => animatorView.OrNull()?.SetMountLayerWeight(weight);

    /// <summary>
    /// The overloads by name only hash the name and call the overload by hash, so both take the
    /// same path. Scripts that set a parameter often can keep the hash and skip that step.
    /// </summary>
    [Exposed] public void SetAnimatorTrigger(string name, bool state) => SetAnimatorTrigger(Animator.HashOf(name), state);

    [Exposed] public void SetAnimatorTrigger(int hash, bool state) => animatorView.OrNull()?.SetTrigger(hash, state);

    [Exposed] public void SetAnimatorBool(string name, bool value) => SetAnimatorBool(Animator.HashOf(name), value);

    [Exposed] public void SetAnimatorBool(int hash, bool value) => animatorView.OrNull()?.SetBool(hash, value);

    [Exposed] public void SetAnimatorFloat(string name, float value) => SetAnimatorFloat(Animator.HashOf(name), value);

    [Exposed] public void SetAnimatorFloat(int hash, float value) => animatorView.OrNull()?.SetFloat(hash, value);

    [Exposed] public void SetAnimatorInt(string name, int value) => SetAnimatorInt(Animator.HashOf(name), value);

    [Exposed] public void SetAnimatorInt(int hash, int value) => animatorView.OrNull()?.SetInt(hash, value);

    /// <summary>
    /// Only the name's hash is passed, without a parameter type. False is also the answer while
    /// there is no animatorView, so a check made before the skeleton has loaded says nothing about
    /// the animator.
    /// </summary>
    [Exposed] public bool HasAnimTrigger(string name) => animatorView.OrNull()?.ContainsParameter(Animator.HashOf(name)) ?? false;

    [Exposed] public void SetAnimTrigger(string name, bool state) => SetAnimatorTrigger(name, state);

    [Exposed] public void SetAnimTrigger(int hash, bool state) => SetAnimatorTrigger(hash, state);

    // ---- Materials -------------------------------------------------------------------------------------------

    [Exposed] public void AddOtherMat(string matResPath, int avatarModelPartType) => modelView.OrNull()?.AddOtherMat(matResPath, avatarModelPartType);

    [Exposed]
    public void RemoveOtherMat(string matResPath, int avatarModelPartType) => modelView.OrNull()?.RemoveOtherMat(matResPath, avatarModelPartType);

    /// <summary>
    /// OnModelChangeLoaded passes false here whenever it runs, then invokes onModelLoaded. A true
    /// set earlier is therefore overwritten, and has to be set again from that callback or later.
    /// </summary>
    [Exposed] public void ReceiveShadow(bool enable) => modelView.OrNull()?.ReceiveShadow(enable);

    [Exposed] public void EnableXRay(bool enable) => modelView.OrNull()?.EnableXRay(enable);

    [Exposed]
    public void RegisterXiFengCiLeiMesh(Xifengci_Lei lei)
    {
        // The view is tested once up front because it is used twice: as the target, and for
        // isAvatarModel, which is read at the moment of the call.
        if (modelView) modelView.RegisterXiFengCiLeiMesh(lei, modelView.isAvatarModel);
    }

    // ---- Accepted, and without effect ------------------------------------------------------------------------

    [Exposed] public void EnableShadow(bool enable) => modelView.OrNull()?.EnableShadow(enable);

    [Exposed] public void EnableKeyWord(string key, bool enable) => modelView.OrNull()?.EnableKeyWord(key, enable);

    [Exposed]
    public virtual void SetRendererTypeMask(float typeMaskBloom, float typeMaskNoBloom)
    {
    }

    /// <summary>
    /// Both results are 0 whatever was set before: after SetRendererTypeMask(1, 0.5f), this base
    /// version still gives 0 and 0. A subclass that stores the masks must override both methods
    /// together.
    /// </summary>
    [Exposed]
    public virtual void GetRendererTypeMask(out float retRendererTypeMaskBloom, out float retRendererTypeMaskNoBloom) =>
        (retRendererTypeMaskBloom, retRendererTypeMaskNoBloom) = (0, 0);
}

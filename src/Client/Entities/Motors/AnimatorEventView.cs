using Engine.Animation;
using Engine.Rendering;
using KX.Core;
using KX.Entites;

namespace KX.Game;

/// <summary>Forwards the events of animation clips and animator states to their entity.</summary>
[Exposed]
public class AnimatorEventView : View
{
    public DisplayEntity? entity { get; set; }

    [CalledByClips] public void CallLua(string fun) => entity.OrNull()?.CallLua(fun);

    // ---- Sounds ----------------------------------------------------------------------------------------------

    [CalledByClips] public void PlayAudio(string audio) => entity.OrNull()?.PlayAudio(audio, null, loop: false);

    [CalledByClips] public void PlayAudioBind(string audio) => entity.OrNull()?.PlayAudioBind(audio, null, loop: false);

    [CalledByClips] public void PlayFootsteps(string foot) => entity.OrNull()?.PlayFootsteps(foot);

    [CalledByClips] public void PlaySpecifiedAudio(string audio) => entity.OrNull()?.PlaySpecifiedAudio(audio);

    // ---- Weapons ---------------------------------------------------------------------------------------------

    /// <summary>Moves the weapon in the equipment slot with this index from the hand back to its holster.</summary>
    [CalledByClips] public void WithdrawWeapon(int weaponId) => entity.OrNull()?.ChangeEquipState(weaponId, false);

    /// <summary>Moves the weapon in the equipment slot with this index into the hand.</summary>
    [CalledByClips] public void EquipWeapon(int weaponId) => entity.OrNull()?.ChangeEquipState(weaponId, true);

    // ---- The camera ------------------------------------------------------------------------------------------

    /// <summary>Shakes the camera if the entity is the hero. <see cref="GlobalCameraShake"/> does so for every entity.</summary>
    /// <param name="anim">The name of the clip that moves the camera.</param>
    [CalledByClips]
    public void CameraShake(string anim)
    {
        if (entity.OrNull()?.isMainPlayer == true) GlobalCameraShake(anim);
    }

    [CalledByClips]
    public void GlobalCameraShake(string anim)
    {
        if (entity) facade.SendMessageCommand("CAMERA_SHAKE", anim);
    }

    // ---- Start and end of states -----------------------------------------------------------------------------

    [CalledByClips]
    public void OnJumpBegin()
    {
    }

    [CalledByClips]
    public void OnJumpEnd()
    {
    }

    [CalledByClips] public void OnEnterIdle() => (entity as CombatEntity).OrNull()?.OnEnterIdleAnim();

    [CalledByClips] public void OnExitIdle() => (entity as CombatEntity).OrNull()?.OnExitIdleAnim();

    [CalledByClips] public void OnEnterShowPoseState() => entity.OrNull()?.OnEnterShowPoseState();

    [CalledByClips] public void OnEnterShowSpecialState() => entity.OrNull()?.OnEnterShowSpecialState();

    [CalledByClips] public void OnStartMountAnimEnd() => (entity as MovableEntity).OrNull()?.OnStartMountAnimEnd();

    [CalledByClips] public void OnStopMountAnimEnd() => (entity as MovableEntity).OrNull()?.OnStopMountAnimEnd();

    [CalledByClips] public void OnLifeSkillAnimEnd() => (entity as EntityPlayer).OrNull()?.OnLifeSkillAnimEnd();

    [CalledByClips] public void OnLifeSkillGatherSoulAnim() => (entity as EntityPlayer).OrNull()?.OnLifeSkillGatherSoulAnim();

    // ---- Temporarily invisible model -------------------------------------------------------------------------

    private readonly List<SkinnedMeshRenderer> meshes = [];

    [CalledByClips]
    public void OnHideSkinMeshes()
    {
        if (!entity.OrNull()?.skeletonView) return;
        int known = meshes.Count;
        entity!.GetComponentsInChildren(meshes);
        for (int i = known; i < meshes.Count; i++) meshes[i].GameObject.SetActive(false);
    }

    [CalledByClips]
    public void OnShowSkinMeshes()
    {
        foreach (var mesh in meshes)
            if (mesh) mesh.GameObject.SetActive(true);
        meshes.Clear();
    }
}

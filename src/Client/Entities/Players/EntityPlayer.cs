using KX.Game;
using Scripting;

namespace KX.Entites;

/// <summary>A player's character: the hero, or that of another player.</summary>
[Exposed]
public class EntityPlayer : CombatEntity
{
    private Jump? jump;
    private int mountHangkey;

    private Jump Jump => jump ??= new Jump(this);

    public ShadowView? shadowView { get; private set; }

    /// <summary>The mount that the character rides; null if there is none, or if another player has taken it over.</summary>
    public EntityMount? mount
    {
        get => field.OrNull()?.Transform.IsChildOf(Transform) == true ? field : null;
        private set;
    }

    /// <summary>The bone that marks where the character is revived; without it, the <see cref="DisplayEntity.positionAgent"/>.</summary>
    [Exposed] public Transform? rebornNode => skeletonView.OrNull()?.rebornNode.OrNull() ?? positionAgent;

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        CreateModelView();
        ChangeModel(proxy);
        CreateEffectView();
        CreateAudioView();
    }

    /// <summary>Destroys the character, but not the mount that it rides.</summary>
    [Exposed]
    public override void OnDestroyEntity()
    {
        UnHangMount(null);
        base.OnDestroyEntity();
    }

    protected override void OnFrame()
    {
        if (IsJumping()) Jump.Update();
        if (isFreeFall) UpdateFreeFall();
        if (isSwimming) UpdateSwim();
        // The hero's own motors detect water. Characters of other players are only moved from position to position.
        else if (!isMainPlayer) CheckSwim(GetClientPos());
    }

    public void CreateShadowView()
    {
        shadowView = GameObject.GetOrAddComponent<ShadowView>();
        shadowView.InitShadowView(GetBone("HP_project_shadow") ?? positionAgent!);
    }

    // ---- Jumping ---------------------------------------------------------------------------------------------

    [Exposed] public override bool IsJumping() => jump?.IsOn ?? false;

    public override float GetJumpHeight() => Jump.jumpHeight;

    [Exposed] public void PlayJump(float jumpStartSpeed, float gravity) => Jump.Start(jumpStartSpeed, gravity);

    [Exposed] public override void OnJumpEnd() => Jump.End();

    // ---- Animations of walking, flying and skills ------------------------------------------------------------

    [Exposed]
    public override void StartMoveAnim()
    {
        base.StartMoveAnim();
        if (animatorView) StartMountMove();
        CallLua("playerStartMove");
    }

    [Exposed]
    public override void StopMoveAnim()
    {
        base.StopMoveAnim();
        CallLua("playerStopMove");
    }

    [Exposed]
    public override void StartFlyMove(Vector3 delta)
    {
        base.StartFlyMove(delta);
        if (animatorView) StartMountMove();
    }

    public override void StopFlyMove()
    {
        base.StopFlyMove();
        StopMountMove();
    }

    [Exposed] public override bool StickInputing() => motorView.OrNull()?.StickInputing() ?? false;

    [Exposed]
    public override void StopSkillAnim()
    {
        base.StopSkillAnim();
        RestoreLayerWeights();
    }

    [Exposed]
    public override void BreakSkillAnim()
    {
        base.BreakSkillAnim();
        RestoreLayerWeights();
    }

    [Exposed]
    public override void OnSkillEnd()
    {
        base.OnSkillEnd();
        mount.OrNull()?.StopSkillAnim();
        StopWeaponSkillAnim();
    }

    private void RestoreLayerWeights()
    {
        if (animatorView.OrNull()?.IsActiveAndEnabled != true) return;
        if (animatorView!.GetFlyLayerWeight() != 1) animatorView.LerpFlyLayerWeight(1);
        if (animatorView.GetMountLayerWeight() != 1) animatorView.LerpMountLayerWeight(1);
    }

    // ---- Riding ----------------------------------------------------------------------------------------------

    /// <summary>Seats the character on a mount.</summary>
    /// <param name="mountProxy">The mount's Lua table, with its entity ("eModel") and the name of its seat bone ("hangHp"). Null dismounts.</param>
    [Exposed]
    public virtual void HangMount(LuaTable? mountProxy)
    {
        if (!modelView) return;
        Ride(mountProxy?.Get<EntityMount>("eModel"));
        modelView.HangMount(mountProxy);
    }

    /// <summary>Moves the character to the seat for the mount's current animation.</summary>
    /// <param name="changekey">0 while the mount stands, 1 while it runs.</param>
    [Exposed]
    public virtual void ChangeMountHang(int changekey)
    {
        if (!modelView || !mount || changekey == mountHangkey) return;
        modelView.ChangeMountHang(mount, changekey);
        mountHangkey = changekey;
    }

    /// <summary>Dismounts. The mount stays where it is, and no longer moves with the player.</summary>
    /// <param name="mountProxy">The Lua table with the mount's new parent, "entityRoot"; null for the one passed to <see cref="HangMount"/>.</param>
    [Exposed]
    public virtual void UnHangMount(LuaTable? mountProxy)
    {
        Ride(null);
        modelView.OrNull()?.UnHangMount(mountProxy);
    }

    /// <summary>
    /// Sets the mount; null for none. The old and the new mount stop their movement animations: another player may just have ridden the new one.
    /// </summary>
    private void Ride(EntityMount? next)
    {
        if (mount != next)
        {
            mount.OrNull()?.StopMoveAnim();
            next.OrNull()?.StopMoveAnim();
        }

        (mount, mountHangkey) = (next, 0);
    }

    private void StartMountMove()
    {
        if (!mount) return;
        mount.StartMoveAnim(moveSpeed);
        ChangeMountHang(1);
    }

    private void StopMountMove()
    {
        if (!mount) return;
        mount.StopMoveAnim();
        ChangeMountHang(0);
    }

    // ---- Gathering, faces, guilds ----------------------------------------------------------------------------

    [Exposed] public void BreakLifeSkill() => SetAnimatorTrigger("break_begLife", true);

    [Exposed] public void StopLifeSkill() => SetAnimatorTrigger("stop_begLife", true);

    [Exposed] public void OnLifeSkillAnimEnd() => CallLua("OnLifeSkillAnimEnd");

    [Exposed] public void OnLifeSkillGatherSoulAnim() => CallLua("OnLifeSkillGatherSoulAnim");

    [Exposed] public void SetFacialInfo(LuaTable facialInfo) => modelView.OrNull()?.CreateFacialView().SetFacialInfo(facialInfo);

    [Exposed] public void ShowUnionIdentification() => modelView.OrNull()?.ShowUnionIdentification();

    [Exposed] public void DestryUnionModel() => modelView.OrNull()?.DestryUnionModel();
}

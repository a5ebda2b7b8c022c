using KX.Const;
using KX.Core;
using KX.Game;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX.Entites;

// The members for the entity's effects and sounds, and its reactions to hits and skills.
public partial class DisplayEntity
{
    private Bite? bite;
    private bool clientAnimMove;

    /// <summary>The distance of a footstep's effect from the middle of the body, in metres.</summary>
    private const float FootDistance = 0.1f;

    // ---- Effects ---------------------------------------------------------------------------------------------

    [Exposed]
    public virtual void CreateEffectView()
    {
        if (effectView) return;
        effectView = GameObject.GetOrAddComponent<EffectView>();
        effectView.InitEffect(positionAgent, positionRoot, FindEffectBone, GetWeaponBoneByEquipId);
        effectView.onDestroyEffect = onDestroyEffect;
    }

    /// <summary>Places new effects without a bone relative to the model's root instead of the <see cref="positionAgent"/>.</summary>
    [Exposed]
    public void refreshEffectView() => effectView.OrNull()?.InitEffect(skeletonView.OrNull()?.Transform, positionRoot, FindEffectBone, GetWeaponBoneByEquipId);

    /// <summary>Returns the bone for an effect. Logs a missing one, unless the model isn't loaded yet.</summary>
    private Transform? FindEffectBone(string name)
    {
        var bone = GetBone(name);
        if (!bone && skeletonView.OrNull()?.skeletonRoot.OrNull() is { } skeleton) MissingNames.Report("bone", name, skeleton.GameObject.Name);
        return bone;
    }

    [Exposed]
    public void PlayEffect(string key, LuaTable effect)
    {
        if (!effectView)
        {
            GameLog.LogError("effectView is null");
            return;
        }

        long id = effect.Get("instanceId", 0L);
        effectView.PlayEffect(key, effect, effectTrans =>
        {
            if (!effectTrans) return;
            effectTrans.ChangeLayersRecursively(EffectLayer);
            if (GameSettings.OfPlayer?.Get("blockSkillEffect", false) == true) effectTrans.GameObject.SetActive(false);
            onLoadedEffect(key, id);
        });
    }

    [Exposed] public void StopEffect(string key) => effectView.OrNull()?.StopEffect(key);

    [Exposed] public void StopEffectById(long id) => effectView.OrNull()?.StopEffectById(id);

    [Exposed] public void HideEffect() => effectView.OrNull()?.HideEffect();

    [Exposed] public void ShowEffect() => effectView.OrNull()?.ShowEffect();

    [Exposed] public void SetEffectRenderLevel(int level) => effectView.OrNull()?.SetEffectRenderLevel(level);

    [Exposed] public Transform? GetEffect(long instanceId) => effectView.OrNull()?.GetEffect(instanceId);

    [Exposed] public Transform? GetEffectByKey(string key) => effectView.OrNull()?.GetEffectByKey(key);

    [Exposed] public void UpdateParticlesFlyInfo(long instanceId, LuaTable effect) => effectView.OrNull()?.UpdateParticlesFlyInfo(instanceId, effect);

    [Exposed] public void DestroyAllEffect() => effectView.OrNull()?.DestroyAllEffect();

    [Exposed]
    public virtual void DestroyEffectView()
    {
        DestroyAllEffect();
        DestroyNow(effectView);
        effectView = null;
    }

    [Exposed]
    public void onLoadedEffect(string effKey, long id)
    {
        if (proxy is not null) CallLua("onLoadedEffect", effKey, id);
    }

    [Exposed]
    public void onDestroyEffect(string effKey, long id)
    {
        if (proxy is not null) CallLua("onDestroyEffect", effKey, id);
    }

    /// <summary>The layer of the entity's effects, which decides which cameras draw them.</summary>
    protected virtual int EffectLayer => GameObject.Layer;

    // ---- Sounds ----------------------------------------------------------------------------------------------

    [Exposed]
    public virtual void CreateAudioView()
    {
        if (!audioView) audioView = positionAgent!.GameObject.GetOrAddComponent<AudioView>();
    }

    /// <summary>Plays a sound that follows the entity, and returns the sound's id; -1 before <see cref="CreateAudioView"/>.</summary>
    /// <param name="audioParams">Values for the sound's parameters, by their names.</param>
    [Exposed]
    public int PlayAudio(string audio, LuaTable? audioParams, bool loop) =>
        audioView.OrNull()?.PlayAudioBind(audio, positionAgent!, audioParams, loop, soundtype: 1) ?? -1;

    [Exposed] public int PlayAudioBind(string audio, LuaTable? audioParams, bool loop) => PlayAudio(audio, audioParams, loop);

    [Exposed]
    public int PlayAudioAt(string audio, float x, float y, float z, LuaTable? audioParams, bool loop, int cd, int triggerId, int soundtype) =>
        audioView.OrNull()?.PlayAudioAt(audio, x, y, z, audioParams, loop, cd, triggerId, soundtype) ?? -1;

    [Exposed]
    public void PlaySpecifiedAudio(string audio)
    {
        var place = GetClientPos();
        PlayAudioAt(audio, place.X, place.Y, place.Z, null, false, 0, 0, 0);
    }

    [Exposed] public void StopAudioById(int id) => audioView.OrNull()?.StopAudio(id);

    [Exposed] public void StopMusic() => audioView.OrNull()?.StopAllMusic();

    [Exposed]
    public void PlayerWalkAudio(string audio, bool loop, float cd, LuaTable? audioParams) =>
        audioView.OrNull()?.PlayerWalk(audio, positionAgent!, loop, cd, audioParams);

    [Exposed] public void StopPlayerMoving(string audio) => audioView.OrNull()?.PlayerMoving(audio);

    [Exposed] public void PlayingInjured(string audio) => audioView.OrNull()?.PlayingInjuredAudio(audio, positionAgent!);

    [Exposed] public void StoppingInjured() => audioView.OrNull()?.StoppingInjuredAudio();

    [Exposed] public void PlayLevel(string audio) => audioView.OrNull()?.IsPlayUpLevel(audio, positionAgent!);

    /// <summary>
    /// Plays the sound and the effect of a footstep on the ground, and passes the foot to <see cref="onPlaySteps"/>. Does nothing on unknown ground.
    /// </summary>
    /// <param name="foot">"left" or "right".</param>
    [Exposed]
    public void PlayFootsteps(string foot)
    {
        if (!audioView || !positionAgent) return;
        var place = positionAgent.Position;
        var footsteps = Facade.GetManager<FootstepsManager>();
        if (footsteps.OrNull()?.getFootstepInfo(place.X, place.Z) is not { } ground) return;
        audioView.PlayAudioAt(ground.sound, place, ground.surface);
        bool isLeft = foot == "left";
        footsteps.ShowEffect(isLeft ? ground.leftFx : ground.rightFx, place + (positionAgent.Right * (isLeft ? -FootDistance : FootDistance)));
        onPlaySteps?.Invoke(foot);
    }

    // ---- Hits and skills -------------------------------------------------------------------------------------

    [Exposed]
    public void StartFrameFreeze()
    {
        animatorView.OrNull()?.StartFrameFreeze();
        effectView.OrNull()?.StartFrameFreeze();
    }

    [Exposed]
    public void FrameFreeze(float duration)
    {
        animatorView.OrNull()?.FrameFreeze(duration);
        effectView.OrNull()?.FrameFreeze(duration);
    }

    /// <summary>Shows the entity at a bone of another one, in its jaws, until <see cref="StopBitten"/> or the other's removal.</summary>
    [Exposed] public void StartBitten(DisplayEntity other, string boneName) => (bite ??= new Bite(this)).Start(other, boneName);

    /// <summary>Ends the bite and shows the entity. Returns the last position of the visible copy as x, y and z; zeros without a bite.</summary>
    [Exposed]
    public float[] StopBitten()
    {
        var place = (bite ??= new Bite(this)).Stop();
        return [place.X, place.Y, place.Z];
    }

    /// <summary>Hides the entity while an attacker holds a copy of its model in its jaws.</summary>
    /// <param name="copy">The visible copy; null when the entity is released.</param>
    protected internal virtual void OnBitten(Transform? copy) => GameObject.SetActive(!copy);

    [Exposed]
    public virtual void EnterSkillState()
    {
    }

    [Exposed]
    public virtual void OnSkillEnd()
    {
        if (animatorView)
        {
            animatorView.StopSkillAnim();
            animatorView.OnSkillAnimEnd();
        }

        StopWeaponSkillAnim();
    }

    [Exposed] public virtual void OnBreakSkill() => SetModelVisible(true);

    /// <summary>The value of <see cref="SetClientAnimMove"/>. Only stored, for scripts: it doesn't affect the movement.</summary>
    [Exposed] public bool ClientAnimMove() => clientAnimMove;

    /// <summary>Only stored, for scripts. <see cref="StartSkillAnimMove"/> switches root motion on.</summary>
    [Exposed] public void SetClientAnimMove(bool move) => clientAnimMove = move;

    [Exposed]
    public virtual void StartSkillAnimMove(bool moveSkill)
    {
    }

    [Exposed]
    public virtual void StopSkillAnimMove()
    {
    }

    [Exposed]
    public virtual void StopMove()
    {
    }

    [Exposed]
    public virtual void ResetSpeed()
    {
    }

    [Exposed]
    public void DrawCircleSolid(Transform t, Vector3 center, float radius, Color color)
    {
        if (!lRPaintRangeView)
        {
            lRPaintRangeView = GameObject.GetOrAddComponent<LRPaintRangeView>();
            lRPaintRangeView.Initialize(this);
        }

        lRPaintRangeView.DrawCircleSolid(t, center, radius, color);
    }

    // ---- Called by animation clips ---------------------------------------------------------------------------

    public void OnEnterShowPoseState() => facade.SendMessageCommand("ENTER_SHOW_POSE_STATE");

    public void OnEnterShowSpecialState() => facade.SendMessageCommand("ENTER_SHOW_SPECIAL_STATE");
}

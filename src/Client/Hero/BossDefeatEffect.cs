using System.Collections;
using Engine.Animation;
using Engine.Rendering;
using KX.Core;
using KX.Game;
using KX.Manager;
using Scripting;

namespace KX.Entites;

/// <summary>
/// Shows the defeat of a boss: slow motion, a darkened world without interface, and the camera near the boss. All that is restored at the end,
/// and when the routine is stopped.
/// </summary>
internal sealed class BossDefeatEffect : IReleasableRoutine
{
    private readonly EntityMainPlayer hero;
    private readonly Camera camera;
    private readonly (Vector3 Place, Quaternion Rotation) before;
    private readonly float dark, darkens, stays, end;
    private readonly ClipPlayer? player;
    private readonly ClipState? clip;
    private readonly double start = Time.RealTime;
    private IDisposable? control;

    /// <summary>Starts the effect: moves the camera near the boss, slows time down, and hides the interface.</summary>
    /// <param name="table">
    /// The camera's offset from the boss (x, y, z), the path of its animation clip (anim), the speed of time (timeScale), and the fraction of light
    /// that remains (darkValue). The world darkens within darkTime1 seconds. The effect ends darkTime2 + darkTime3 seconds later, or at the end of a
    /// longer clip.
    /// </param>
    public BossDefeatEffect(EntityMainPlayer hero, Camera camera, Vector3 bossPosition, LuaTable table)
    {
        (this.hero, this.camera) = (hero, camera);
        before = (camera.Transform.LocalPosition, camera.Transform.LocalRotation);
        (dark, darkens) = (table.Get("darkValue", 1f), table.Get("darkTime1", 1f));
        stays = darkens + table.Get("darkTime2", 1f);
        end = stays + table.Get("darkTime3", 1f);
        var place = bossPosition + new Vector3(table.Get("x", 0f), table.Get("y", 0f), table.Get("z", 0f));
        float timeScale = MathF.Max(table.Get("timeScale", 0.001f), 0);
        player = camera.GetComponent<ClipPlayer>();
        clip = Play(table.Get("anim", ""));

        control = hero.cameraView!.TakeControl();
        camera.Transform.Position = place;
        Facade.GetManager<IUserInterface>()?.HideAllUI();
        ShaderView.EnableGlobalDarkWorld(true);
        Time.TimeScale = timeScale;
    }

    public object? Current => null;

    public bool MoveNext()
    {
        if (control is null) return false;
        float passed = (float)(Time.RealTime - start);
        if (passed >= MathF.Max(end, clip?.Clip.Length ?? 0))
        {
            Restore();
            hero.CallLua("resetScreenEffect");
            return false;
        }

        if (passed < stays) ShaderView.ChangeGlobalDardWorldValue(Mathx.Lerp(1, dark, darkens > 0 ? MathF.Min(passed / darkens, 1) : 1));
        if (clip is not null) clip.Time = passed;
        return true;
    }

    public void Reset() => throw new NotSupportedException();

    public void Release(Routine routine) => Restore();

    private void Restore()
    {
        if (control is null) return;
        control.Dispose();
        control = null;
        Time.TimeScale = 1;
        ShaderView.EnableGlobalDarkWorld(false);
        Facade.GetManager<IUserInterface>()?.RestoreAllUI();
        if (!camera) return;
        if (clip is not null) player.OrNull()?.RemoveClip(clip.Name);
        (camera.Transform.LocalPosition, camera.Transform.LocalRotation) = before;
    }

    /// <summary>Adds an animation clip to the camera and starts it; null when there is none.</summary>
    private ClipState? Play(string path)
    {
        if (path.Length == 0 || !player) return null;
        var resources = Facade.GetManager<ResourcesManager>();
        if (resources.DisposeOnChangeScene<AnimationClip>(resources.LoadAsset(path, typeof(AnimationClip), -1)).OrNull() is not { } found) return null;
        var state = player!.AddClip(found, found.Name);
        // Game time nearly stands still, so MoveNext advances the clip in real time.
        state.Speed = 0;
        player.Play(state.Name);
        return state;
    }
}

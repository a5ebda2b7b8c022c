using System.Collections;
using Engine.Animation;
using Engine.Rendering;
using KX.Core;
using KX.Game;
using KX.Manager;
using Scripting;

namespace KX.Entites;

/// <summary>Watches a great foe fall, while time nearly stands still and the world darkens. All comes back, also when the hero leaves meanwhile.</summary>
internal sealed class LastBlow(EntityMainPlayer hero, Camera camera) : IDisposable
{
    private readonly (Vector3 Place, Quaternion Rotation) before = (camera.Transform.LocalPosition, camera.Transform.LocalRotation);
    private IDisposable? loan;

    /// <param name="table">{ x, y, z, anim, timeScale, darkValue, darkTime1, darkTime2, darkTime3 }: where the camera stands from the foe, and how long it darkens, stays so and waits, in seconds.</param>
    public IEnumerator Play(Vector3 foe, LuaTable table)
    {
        loan = hero.cameraView!.Lend();
        Facade.GetManager<IStage>()?.HideAllUI();
        camera.Transform.Position = foe + new Vector3(table.Get("x", 0f), table.Get("y", 0f), table.Get("z", 0f));
        float remaining = PlayClip(table.Get("anim", ""));
        float darkens = table.Get("darkTime1", 1f), stays = darkens + table.Get("darkTime2", 1f), end = stays + table.Get("darkTime3", 1f);
        float dark = table.Get("darkValue", 1f);
        Time.TimeScale = MathF.Max(table.Get("timeScale", 0.001f), 0);
        ShaderView.EnableGlobalDarkWorld(true);
        for (double start = Time.RealTime, passed = 0; passed < MathF.Max(end, remaining); passed = Time.RealTime - start)
        {
            if (passed < stays) ShaderView.ChangeGlobalDardWorldValue(Mathx.Lerp(1, dark, darkens > 0 ? MathF.Min((float)passed / darkens, 1) : 1));
            yield return null;
            if (loan is null) yield break;
        }

        Dispose();
        hero.CallLua("resetScreenEffect");
    }

    public void Dispose()
    {
        if (loan is null) return;
        loan.Dispose();
        loan = null;
        Time.TimeScale = 1;
        ShaderView.EnableGlobalDarkWorld(false);
        Facade.GetManager<IStage>()?.RestoreAllUI();
        if (camera) (camera.Transform.LocalPosition, camera.Transform.LocalRotation) = before;
    }

    /// <summary>Moves the camera, and tells how long that takes.</summary>
    private float PlayClip(string path)
    {
        if (path.Length == 0 || camera.GetComponent<ClipPlayer>() is not { } player) return 0;
        var resources = Facade.GetManager<ResourcesManager>();
        if (resources.DisposeOnChangeScene<AnimationClip>(resources.LoadAsset(path, typeof(AnimationClip), -1)).OrNull() is not { } clip) return 0;
        player.AddClip(clip, clip.Name);
        player.Play(clip.Name);
        return clip.Length;
    }
}

using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>Plays the effects of one entity, each as its table describes it.</summary>
public class EffectView : View
{
    private int modelRootVersion;

    public Transform? modelRoot { get; private set; }

    /// <summary>Follows the model's place, but not its turn.</summary>
    public Transform? positionRoot { get; private set; }

    public Func<string, Transform?>? getBone { get; set; }

    public Func<int, string, Transform?>? getWeaponBone { get; set; }

    /// <summary>Hears of each effect that ends, with its key and its number.</summary>
    public Action<string, long>? onDestroyEffect { get; set; }

    public virtual void InitEffect(
        Transform? modelRoot, Transform? positionRoot, Func<string, Transform?>? getBoneFunc, Func<int, string, Transform?>? getWeaponBoneFunc) =>
        (this.modelRoot, this.positionRoot, getBone, getWeaponBone) = (modelRoot, positionRoot, getBoneFunc, getWeaponBoneFunc);

    /// <summary>Plays an effect, and gives its object when that is there at once.</summary>
    /// <param name="asyncCallBack">Gets the object when it has its place; null when there is none.</param>
    public Transform? PlayEffect(string key, LuaTable effect, Action<Transform?>? asyncCallBack) => null;

    public void StopEffect(string key)
    {
    }

    public void StopEffectById(long id)
    {
    }

    public void DestroyAllEffect()
    {
    }

    public Transform? GetEffect(long instanceId) => null;

    public Transform? GetEffectByKey(string key) => null;

    public void UpdateParticlesFlyInfo(long instanceId, LuaTable info)
    {
    }

    protected override void OnLateFrame()
    {
        if (!modelRoot || !positionRoot || modelRoot.Version == modelRootVersion) return;
        modelRootVersion = modelRoot.Version;
        positionRoot.Position = modelRoot.Position;
    }

    // ---- All of them -----------------------------------------------------------------------------------------

    public virtual void HideEffect()
    {
    }

    public virtual void ShowEffect()
    {
    }

    public void SetEffectRenderLevel(int renderLevel)
    {
    }

    /// <summary>How long those that are seen still last, in seconds.</summary>
    public float GetShowEffectMaxDurationTime() => 0;

    /// <summary>Leaves those that are seen where they are, when their entity goes.</summary>
    public void SetShowEffectParentToPositionRoot()
    {
    }

    public bool FrameFreeze(float duration) => true;

    public void StartFrameFreeze()
    {
    }

    public void StopFrameFreeze()
    {
    }
}

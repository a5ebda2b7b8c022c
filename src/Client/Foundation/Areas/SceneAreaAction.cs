namespace Framework;

/// <summary>Calls the component methods configured in the scene when a tracked object enters or leaves the area.</summary>
public sealed class SceneAreaAction : SceneAreaActionBase
{
    public SceneAreaEvent? onEnter;
    public string onEnterArgs = "";
    public SceneAreaEvent? onLeave;
    public string onLeaveArgs = "";

    public override void OnObjectEnter(Transform t) => onEnter?.Invoke(t, onEnterArgs);

    public override void OnObjectLeave(Transform t) => onLeave?.Invoke(t, onLeaveArgs);
}

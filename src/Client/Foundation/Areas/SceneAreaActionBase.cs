namespace Framework;

/// <summary>An action that runs when a tracked object enters or leaves the <see cref="SceneArea"/> on the same game object.</summary>
public abstract class SceneAreaActionBase : Behaviour
{
    public abstract void OnObjectEnter(Transform t);

    public abstract void OnObjectLeave(Transform t);
}

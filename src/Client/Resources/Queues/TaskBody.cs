namespace KX.Game;

/// <summary>A base class for queued tasks. By itself it does nothing, and is finished at once.</summary>
public class TaskBody : ITaskBody
{
    public virtual void Run()
    {
    }

    public virtual bool Update() => true;

    public virtual void Destroy()
    {
    }
}

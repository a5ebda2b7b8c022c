namespace KX.Game;

/// <summary>Work that is finished as soon as it has begun, for others to build on.</summary>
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

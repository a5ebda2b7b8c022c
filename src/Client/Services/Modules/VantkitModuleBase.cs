using KX.Core;

namespace VantkitVelmora;

/// <summary>Turns answers of a kit into messages of the game.</summary>
/// <remarks>Modules stand on no object and live as long as the program, so none of a component's hooks runs by itself.</remarks>
public abstract class VantkitModuleBase : View
{
    protected VantkitModuleBase() => RegisterLoginObserver();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        UnregisterLoginObserver();
    }

    /// <summary>Begins to listen to the kit.</summary>
    protected virtual void RegisterLoginObserver()
    {
    }

    protected virtual void UnregisterLoginObserver()
    {
    }
}

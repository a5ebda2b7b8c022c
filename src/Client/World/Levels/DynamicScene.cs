using KX.Core;
using KX.Manager;
namespace KX;

/// <summary>Lets other code load and unload the level that has the name of this component's object.</summary>
public class DynamicScene : Behaviour
{
    private string goName = "";

    /// <summary>Loads the level that has the name of this component's object.</summary>
    /// <param name="name">Ignored.</param>
    public void DnamicScene(string name, bool additive) => Facade.GetManager<ResourcesManager>().LoadLevel(goName, additive);

    /// <summary>Unloads the level that has the name of this component's object.</summary>
    /// <param name="name">Ignored.</param>
    public void UnloadDnamicScene(string name) => Facade.GetManager<ResourcesManager>().UnloadLevel(goName);

    protected override void OnAdded() => goName = GameObject.Name;
}

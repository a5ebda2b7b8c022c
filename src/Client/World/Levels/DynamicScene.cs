using KX.Core;
using KX.Manager;
namespace KX;

/// <summary>Loads and unloads the level with the name of its object.</summary>
public class DynamicScene : Behaviour
{
    private string goName = "";

    /// <param name="name">Ignored: the name of the object is used.</param>
    public void DnamicScene(string name, bool additive) => Facade.GetManager<ResourcesManager>().LoadLevel(goName, additive);

    /// <param name="name">Ignored: the name of the object is used.</param>
    public void UnloadDnamicScene(string name) => Facade.GetManager<ResourcesManager>().UnloadLevel(goName);

    protected override void OnAdded() => goName = GameObject.Name;
}

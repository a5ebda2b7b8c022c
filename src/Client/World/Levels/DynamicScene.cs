using KX.Core;
using KX.Manager;
namespace KX;

/// <summary>Loads and unloads the level that is called like its object.</summary>
public class DynamicScene : Behaviour
{
    private string goName = "";

    /// <param name="name">Without a meaning: the object's name counts.</param>
    public void DnamicScene(string name, bool additive) => Facade.GetManager<ResourcesManager>().LoadLevel(goName, additive);

    /// <param name="name">Without a meaning: the object's name counts.</param>
    public void UnloadDnamicScene(string name) => Facade.GetManager<ResourcesManager>().UnloadLevel(goName);

    protected override void OnAdded() => goName = GameObject.Name;
}

using KX.Core;

namespace KX.SceneEntry;

/// <summary>Leads from the first frame to the login scene.</summary>
public class InitSceneEntry : View
{
}

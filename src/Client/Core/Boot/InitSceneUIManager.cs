using KX.Core;

namespace KX.Manager;

/// <summary>Opens the launcher screen, and asks the player on its behalf.</summary>
public class InitSceneUIManager : View
{
}

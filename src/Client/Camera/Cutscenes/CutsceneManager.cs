namespace KX.Manager;

/// <summary>Will stage cutscenes for the scripts.</summary>
[Exposed]
public class CutsceneManager
{
}

namespace KX.Manager;

/// <summary>Stages cutscenes for the scripts.</summary>
[Exposed]
public class CutsceneManager
{
}

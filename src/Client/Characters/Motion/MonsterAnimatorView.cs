namespace KX.Game;

/// <summary>Plays the movements of all who are no people.</summary>
public class MonsterAnimatorView : AnimatorView
{
}

namespace KX.Game;

/// <summary>Plays the animations of models in one piece, such as creatures.</summary>
public class MonsterAnimatorView : AnimatorView
{
}

namespace KX.Game;

/// <summary>Plays the animations of non-modular models, such as creatures.</summary>
public class MonsterAnimatorView : AnimatorView
{
}

using Framework;

namespace KX.Game;

/// <summary>A piece of an effect that keeps something of one play, such as its target, or who wants to hear of it. Whoever plays the effect next is nothing to it.</summary>
internal interface IRemembersPlay
{
    void Forget();

    /// <summary>The piece is switched off. As long as somebody has the effect, it is only hidden.</summary>
    static void Rest(IRemembersPlay piece)
    {
        if (!PoolGuest.IsHad((Component)piece)) piece.Forget();
    }
}

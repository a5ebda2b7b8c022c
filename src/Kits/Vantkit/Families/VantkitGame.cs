/*
 * Passes requests about leader boards and achievements to the account kit through Vantkit.Call,
 * with the channel and extraJson in each. The methods return nothing; an answer enters as JSON
 * through OnGameRet, which gives it to subscribers of the single event.
 */
using System.Globalization;

namespace Nimbrel.Vantkit;

/// <summary>The achievements and leader boards of a channel.</summary>
public static class VantkitGame
{
    /// <summary>
    /// Shared by the whole class and typed as the base answer, so a handler gets no score or
    /// achievement property.
    /// </summary>
    public static event OnVantkitRetEventHandler<VantkitBaseRet>? GameBaseRetEvent;

    /// <param name="extraJson">Passed on to the account kit.</param>
    public static void Setup(string channel, string extraJson) =>
        Vantkit.Call($"Setup channel={channel} extra={extraJson}", "setupAdapter", [channel, extraJson]);

    public static void ShowLeaderBoard(string board, string channel, string extraJson) =>
        Vantkit.Call($"ShowLeaderBoard board={board} extraJson={extraJson}", "showLeaderBoardAdapter", [board, channel, extraJson]);

    public static void SetScore(string board, int score, string channel, string extraJson) => Vantkit.Call(
        $"SetScore board={board} score={score} channel={channel} extraJson={extraJson}", "setScoreAdapter", [board, score, channel, extraJson]);

    public static void ShowAchievement(string channel, string extraJson) =>
        Vantkit.Call($"ShowAchievement channel={channel} extra={extraJson}", "showAchievementAdapter", [channel, extraJson]);

    /// <summary>
    /// The log text formats count with the invariant culture, so 0.5 reads "0.5" even where the
    /// decimal sign is a comma. The adapter gets the double itself, not this text.
    /// </summary>
    public static void UnlockAchievement(string achieve, double count, string channel, string extraJson) => Vantkit.Call(
        $"UnlockAchievement board={achieve} score={count.ToString(CultureInfo.InvariantCulture)} channel={channel} extraJson={extraJson}",
        "unlockAchievementAdapter", [achieve, count, channel, extraJson]);

    internal static void OnGameRet(string json) => Vantkit.Raise(json, GameBaseRetEvent);
}

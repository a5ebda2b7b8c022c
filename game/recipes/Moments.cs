using Engine.Animation;

namespace Recipes;

/// <summary>What clips tell to whoever they move.</summary>
internal static class Moments
{
    /// <summary>A blow lands, or leaves the hand: the script of the figure hears "onStrike".</summary>
    public static ClipEvent Strike(float time) => new(time, "CallLua", "onStrike");

    /// <summary>A foot comes down, "left" or "right".</summary>
    public static ClipEvent Step(float time, string foot) => new(time, "PlayFootsteps", foot);

    /// <summary>Both feet of something large come down, in a round of so many seconds.</summary>
    public static ClipEvent[] HeavySteps(float round) => [Hear(0.02f, "Steps/Heavy"), Hear(round / 2, "Steps/Heavy")];

    /// <summary>The weapon comes from the back into the hand.</summary>
    public static ClipEvent Draw(float time) => new(time, "EquipWeapon");

    public static ClipEvent Sheathe(float time) => new(time, "WithdrawWeapon");

    /// <summary>Something is heard of the figure: an event of the sound bank, without its "event:/Fx/".</summary>
    public static ClipEvent Hear(float time, string sound) => new(time, "PlayAudioBind", $"event:/Fx/{sound}");
}

using Engine.Animation;

namespace Recipes;

/// <summary>Creates the animation events of clips. Times are in seconds from the start of the clip.</summary>
internal static class ClipEvents
{
    /// <summary>Creates the event for the moment of a hit or a throw, which calls "onStrike" in the entity's script, if it exists.</summary>
    public static ClipEvent Hit(float time) => new(time, "CallLua", "onStrike");

    /// <summary>Creates the event for the sound of a footstep.</summary>
    /// <param name="foot">"left" or "right".</param>
    public static ClipEvent Step(float time, string foot) => new(time, "PlayFootsteps", foot);

    /// <summary>Creates the events for the sounds of both footsteps of a large creature.</summary>
    /// <param name="round">Duration of the walk cycle in seconds.</param>
    public static ClipEvent[] HeavySteps(float round) => [Sound(0.02f, "Steps/Heavy"), Sound(round / 2, "Steps/Heavy")];

    /// <summary>Creates the event at which the weapon moves from the back to the hand.</summary>
    public static ClipEvent Draw(float time) => new(time, "EquipWeapon");

    public static ClipEvent Sheathe(float time) => new(time, "WithdrawWeapon");

    /// <summary>Creates an event that plays a sound, given by its path in the sound bank below "event:/Fx/".</summary>
    public static ClipEvent Sound(float time, string sound) => new(time, "PlayAudioBind", $"event:/Fx/{sound}");
}

namespace Nimbrel.Chorvox;

/// <summary>The way into the voice kit.</summary>
public static class NimbrelVoice
{
    private static INimbrelVoiceEngine? instance;

    /// <summary>What answers for the kit. Whoever starts the game sets it before the engine is first asked for.</summary>
    public static IChorvoxLibrary? Library { get; set; }

    /// <summary>Gives the one engine.</summary>
    public static INimbrelVoiceEngine GetEngine() => instance ??= new NimbrelVoiceEngine();
}

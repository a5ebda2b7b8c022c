namespace Nimbrel.Chorvox;

/// <summary>The entry point of the voice kit: provides the engine for voice messages.</summary>
public static class NimbrelVoice
{
    private static INimbrelVoiceEngine? instance;

    /// <summary>The implementation of the kit. Set at startup, before the first call of <see cref="GetEngine"/>.</summary>
    public static IChorvoxLibrary? Library { get; set; }

    /// <summary>Returns the shared engine.</summary>
    public static INimbrelVoiceEngine GetEngine() => instance ??= new NimbrelVoiceEngine();
}

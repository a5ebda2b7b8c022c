/*
 * Wraps the library set in NimbrelVoice.Library and turns its numeric results into ErrorNo.
 * SetAppInfo must succeed before Init, and Init before the operations that go through Call, which
 * otherwise return NeedInit. Results of longer operations come back through Poll, which fetches
 * one notification into a shared buffer, decodes its two texts and lets Raise pick the event.
 * Handlers therefore run inside Poll, on the thread that calls it.
 */
using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Text;

namespace Nimbrel.Chorvox;

/// <summary>Forwards calls to the kit's library, and raises events for its notifications. Most calls fail before <see cref="Init"/>.</summary>
internal sealed class NimbrelVoiceEngine : INimbrelVoiceEngine
{
    /// <summary>The types of notifications that raise an event. All others, such as those of voice rooms, are ignored.</summary>
    private const int Uploaded = 3, Downloaded = 4, KeyApplied = 6, Played = 7, Transcribed = 8;

    /// <summary>
    /// Reused by each Poll. After 12 bytes of numbers and two length prefixes of 4 bytes, 2028
    /// bytes remain for both texts together.
    /// </summary>
    private readonly byte[] notification = new byte[2048];
    private bool hasAppInfo;
    private bool isInitialized;

    /// <summary>
    /// Throws if no library is set; NimbrelVoice.GetEngine then stores no instance, and its next
    /// call tries again. A failing CreateInstance is only logged, and the engine exists all the
    /// same.
    /// </summary>
    public NimbrelVoiceEngine()
    {
        if (Library.Chorvox_CreateInstance() != 0) Log.Error("Create NimbrelVoiceInstance failed!");
    }

    public event Action<CompleteCode>? OnApplyMessageKeyCompleteEvent;
    public event Action<CompleteCode, string, string>? OnUploadReccordFileCompleteEvent;
    public event Action<CompleteCode, string, string>? OnDownloadRecordFileCompleteEvent;
    public event Action<CompleteCode, string>? OnPlayRecordFilCompleteEvent;
    public event Action<CompleteCode, string, string>? OnSpeechToTextEvent;

    private static IChorvoxLibrary Library => NimbrelVoice.Library ?? throw new InvalidOperationException("The library of the voice kit is not set.");

    // ---- Operations ------------------------------------------------------------------------------------------

    public ErrorNo SetAppInfo(string appID, string appKey, string openID)
    {
        var result = (ErrorNo)Library.Chorvox_SetAppInfo(appID, appKey, openID);
        // Once true, this stays true: a later failing call doesn't undo an earlier success.
        hasAppInfo |= result == ErrorNo.Succ;
        return result;
    }

    public ErrorNo Init()
    {
        // A repeated call succeeds without reaching the library. After a failure the flag is still
        // false, so Init can be tried again.
        if (isInitialized) return ErrorNo.Succ;
        if (!hasAppInfo)
        {
            Log.Error("please set appinfo first");
            return ErrorNo.NeedSetAppInfo;
        }

        var result = (ErrorNo)Library.Chorvox_Init();
        isInitialized = result == ErrorNo.Succ;
        if (!isInitialized) Log.Error("Init NimbrelVoice failed!");
        return result;
    }

    public ErrorNo SetMode(Mode mode) => Call(library => library.Chorvox_SetMode((int)mode));

    public ErrorNo Pause() => Call(static library => library.Chorvox_Pause());

    public ErrorNo Resume() => Call(static library => library.Chorvox_Resume());

    public ErrorNo ApplyMessageKey(int msTimeout) => Call(library => library.Chorvox_ApplyMessageKey(msTimeout));

    public ErrorNo StartRecording(string filePath) => Call(library => library.Chorvox_StartRecording(filePath, bOptimized: false));

    public ErrorNo StopRecording() => Call(static library => library.Chorvox_StopRecording());

    public ErrorNo UploadRecordedFile(string filePath, int msTimeout) => Call(library => library.Chorvox_UploadRecordedFile(filePath, msTimeout, bPermanent: false));

    public ErrorNo DownloadRecordedFile(string fileID, string downloadFilePath, int msTimeout) =>
        Call(library => library.Chorvox_DownloadRecordedFile(fileID, downloadFilePath, msTimeout, bPermanent: false));

    public ErrorNo PlayRecordedFile(string filePath) => Call(library => library.Chorvox_PlayRecordedFile(filePath));

    public ErrorNo StopPlayFile() => Call(static library => library.Chorvox_StopPlayFile());

    public ErrorNo SpeechToText(string fileID, Language language, int msTimeout) => Call(library => library.Chorvox_SpeechToText(fileID, (int)language, msTimeout));

    public ErrorNo SetSpeakerVolume(int vol) => Call(library => library.Chorvox_SetSpeakerVolume(vol));

    /// <summary>
    /// Checks for Init like Call does, but writes no log entry.
    /// </summary>
    public ErrorNo GetFileParam(string filepath, int[] bytes, float[] seconds) => isInitialized ? (ErrorNo)Library.Chorvox_GetFileParam(filepath, bytes, seconds) : ErrorNo.NeedInit;

    /// <summary>
    /// Skips both the check for Init and the log, and returns the plain number, since the meaning
    /// of the result depends on the command.
    /// </summary>
    public int invoke(uint nCmd, uint nParam1, uint nParam2, uint[]? pOutput) => Library.Chorvox_invoke(nCmd, nParam1, nParam2, pOutput);

    /// <summary>
    /// The compiler fills in the name of the calling method, so Pause logs "Voice kit: Pause,
    /// Succ". Call it directly from the public method, or the log shows another name.
    /// </summary>
    private ErrorNo Call(Func<IChorvoxLibrary, int> operation, [CallerMemberName] string name = "")
    {
        if (!isInitialized) return ErrorNo.NeedInit;
        var result = (ErrorNo)operation(Library);
        Log.Info($"Voice kit: {name}, {result}");
        return result;
    }

    // ---- Notifications ---------------------------------------------------------------------------------------

    public ErrorNo Poll()
    {
        // Doesn't go through Call, which would write a log entry every frame.
        var result = (ErrorNo)Library.Chorvox_Poll(notification, notification.Length);
        if (result == ErrorNo.PollMsgNo) return ErrorNo.Succ;
        if (result != ErrorNo.Succ) return result;
        // The type is followed by a code and by a number that no event passes on.
        int at = 12;
        // The order matters, as the second text begins where the first ends. With a first text of
        // 5 bytes, its length is at 12, its bytes at 16 to 20, and the next length at 21. Both
        // must be readable even for events that don't pass them on.
        if (!TryReadText(ref at, out string text) || !TryReadText(ref at, out string data)) return ErrorNo.PollMsgParseErr;
        // The texts are already decoded into strings, so a handler may call Poll again although
        // that overwrites the buffer.
        Raise(BinaryPrimitives.ReadInt32LittleEndian(notification), (CompleteCode)BinaryPrimitives.ReadInt32LittleEndian(notification.AsSpan(4)), text, data);
        return ErrorNo.Succ;
    }

    private void Raise(int kind, CompleteCode code, string text, string data)
    {
        switch (kind)
        {
            case Uploaded: OnUploadReccordFileCompleteEvent?.Invoke(code, text, data); break;
            case Downloaded: OnDownloadRecordFileCompleteEvent?.Invoke(code, text, data); break;
            case KeyApplied: OnApplyMessageKeyCompleteEvent?.Invoke(code); break;
            case Played: OnPlayRecordFilCompleteEvent?.Invoke(code, text); break;
            case Transcribed: OnSpeechToTextEvent?.Invoke(code, text, data); break;
        }
    }

    /// <summary>Reads a length-prefixed string from the notification, and moves the position behind it. Returns false if it is cut off.</summary>
    private bool TryReadText(ref int at, out string text)
    {
        text = "";
        // Position 2044 is the last at which the four bytes of a length still fit.
        if (at > notification.Length - sizeof(int)) return false;
        int length = BinaryPrimitives.ReadInt32LittleEndian(notification.AsSpan(at));
        at += sizeof(int);
        // Compares with the remaining space instead of adding the length to the position, because
        // a huge length would overflow the sum and pass. A length of 0 is valid and gives an empty
        // text.
        if (length < 0 || length > notification.Length - at) return false;
        text = Encoding.UTF8.GetString(notification, at, length);
        at += length;
        return true;
    }
}

using KX.Const;
using KX.Core;
using KX.Utility;
using Nimbrel.Chorvox;
using Nimbrel.Local;

namespace KX.Manager;

/// <summary>Voice messages for scripts. Recordings are identified by name; operations that take time report their result to a callback.</summary>
[Exposed]
public class ChorvoxManager : View
{
    /// <summary>The number of the voice kit's command that prepares it for voice messages.</summary>
    private const uint PrepareMessages = 9004;

    private const int Unknown = -1;

    private readonly Recordings recordings = new();

    // Callbacks of pending operations on voice messages, by the name of the recording; for speech-to-text, by the id of the upload.
    private readonly Dictionary<string, Action<bool, string, string?, float>> recorded = [];
    private readonly PendingVoiceRequests<Action<bool, string>> played = new();
    private readonly PendingVoiceRequests<Action<bool, string, string>> uploaded = new(), downloaded = new(), translated = new();

    private readonly int[] size = new int[1];
    private readonly float[] seconds = new float[1];
    private string openId = "";
    private string recording = "";
    private int timeout = 6000;
    private bool hasKey;
    private Language language;
    private INimbrelVoiceEngine? engine;

    // ---- Beginning and end -----------------------------------------------------------------------------------

    /// <summary>Initializes the voice kit for a player. Does nothing if it is already initialized for that player.</summary>
    /// <param name="msOut">The timeout of uploads, downloads and speech-to-text, in milliseconds.</param>
    [Exposed]
    public void ChorvoxInit(string openid, int msOut)
    {
        if (engine is not null && openid == openId) return;
        var settings = ClientSettings.Current;
        NimbrelVoice.Library ??= new LocalVoiceKit(settings.VoiceServer);
        (openId, timeout) = (openid, msOut);
        bool isNew = engine is null;
        engine ??= NimbrelVoice.GetEngine();
        engine.SetAppInfo($"{settings.CloudGameId}", settings.VoiceKey, openid);
        engine.Init();
        if (isNew) Subscribe(engine);
        setMessageMode();
        engine.ApplyMessageKey(msOut);
        GameLog.Log("Chorvox Init");
    }

    /// <summary>Deletes all recordings, ends the one in progress, and drops all pending callbacks.</summary>
    [Exposed]
    public void clearDownloadCache()
    {
        recorded.Clear();
        if (recording.Length > 0) stopRecord();
        recordings.Clear();
        played.Clear();
        foreach (var waiting in (ReadOnlySpan<PendingVoiceRequests<Action<bool, string, string>>>)[uploaded, downloaded, translated]) waiting.Clear();
    }

    [Exposed]
    public void close()
    {
        if (engine is null) return;
        if (recording.Length > 0) stopRecord();
        engine.OnApplyMessageKeyCompleteEvent -= OnKeyApplied;
        engine.OnUploadReccordFileCompleteEvent -= OnUploaded;
        engine.OnDownloadRecordFileCompleteEvent -= OnDownloaded;
        engine.OnPlayRecordFilCompleteEvent -= OnPlayed;
        engine.OnSpeechToTextEvent -= OnTranslated;
        engine = null;
    }

    private void Subscribe(INimbrelVoiceEngine to)
    {
        to.OnApplyMessageKeyCompleteEvent += OnKeyApplied;
        to.OnUploadReccordFileCompleteEvent += OnUploaded;
        to.OnDownloadRecordFileCompleteEvent += OnDownloaded;
        to.OnPlayRecordFilCompleteEvent += OnPlayed;
        to.OnSpeechToTextEvent += OnTranslated;
    }

    // ---- Settings --------------------------------------------------------------------------------------------

    [Exposed]
    public void setMessageMode()
    {
        engine?.invoke(PrepareMessages, 0, 0, null);
        engine?.SetMode(Mode.Translation);
    }

    [Exposed] public void setRealTimeMode() => engine?.SetMode(Mode.RealTime);

    /// <summary>Sets the language for speech-to-text.</summary>
    /// <param name="lang">1 for Chinese, otherwise English.</param>
    [Exposed] public void setTranslateLanguage(int lang) => language = lang == 1 ? Language.China : Language.English;

    [Exposed] public void SetSpeakerVolume(int v) => engine?.SetSpeakerVolume(v);

    // ---- Recording -------------------------------------------------------------------------------------------

    /// <summary>
    /// Starts a recording. One in progress is ended first, as by <see cref="stopRecord"/>. Returns 0, or an error code if recording isn't possible.
    /// </summary>
    /// <param name="fileName">The name of the new recording.</param>
    /// <param name="callback">Called by <see cref="stopRecord"/> with its success, the name, the file path and the length in seconds.</param>
    [Exposed]
    public int startRecord(out string fileName, Action<bool, string, string?, float>? callback)
    {
        fileName = $"{Guid.NewGuid():N}";
        if (engine is null) return Unknown;
        if (recording.Length > 0) stopRecord();
        if (!hasKey) engine.ApplyMessageKey(timeout);
        int code = LogIfFailed("Chorvox - startRecord Error:code = ", engine.StartRecording(recordings.PathOf(fileName)));
        if (code != 0) return code;
        recording = fileName;
        recordings.Add(fileName);
        if (callback is not null) recorded[fileName] = callback;
        return 0;
    }

    [Exposed]
    public int stopRecord()
    {
        if (engine is null) return Unknown;
        int code = LogIfFailed("Chorvox-stopRecord Error:code = ", engine.StopRecording());
        string name = recording;
        recording = "";
        if (code != 0) recordings.Forget(name);
        if (!recorded.Remove(name, out var callback)) return code;
        float length = 0;
        if (code == 0) getParam(name, out _, out length);
        callback(code == 0, name, code == 0 ? recordings.PathOf(name) : null, length);
        return code;
    }

    [Exposed]
    public void getParam(string name, out int size, out float seconds)
    {
        (this.size[0], this.seconds[0]) = (0, 0);
        if (TryFind(name, "Chorvox upload file Error:", "exirs", out string path)) engine?.GetFileParam(path, this.size, this.seconds);
        (size, seconds) = (this.size[0], this.seconds[0]);
    }

    // ---- Playback --------------------------------------------------------------------------------------------

    /// <summary>Plays a recording. Returns 0, or an error code if that isn't possible.</summary>
    /// <param name="callback">Called with whether it succeeded and the name, when the playback has ended or was stopped.</param>
    [Exposed]
    public int playFile(string name, Action<bool, string>? callback) =>
        engine is null || !TryFind(name, "play file Error:", "exits", out string path)
            ? Unknown
            : Await(played, name, callback, "Chorvox play file Error: code = ", engine.PlayRecordedFile(path));

    [Exposed]
    public void stopPlayFile()
    {
        if (engine is not null) LogIfFailed("Chorvox stop play file Error: code = ", engine.StopPlayFile());
    }

    // ---- Upload and download ---------------------------------------------------------------------------------

    /// <summary>Uploads a recording. Returns 0, or an error code if that isn't possible.</summary>
    /// <param name="callback">Gets whether the upload succeeded, the name, and the id by which other players can download it.</param>
    [Exposed]
    public int uploadFile(string name, Action<bool, string, string>? callback) =>
        engine is null || !TryFind(name, "Chorvox upload file Error:", "exirs", out string path)
            ? Unknown
            : Await(uploaded, name, callback, "Chorvox upload file Error: code = ", engine.UploadRecordedFile(path, timeout));

    /// <summary>Downloads a recording. Returns 0, or an error code if that isn't possible.</summary>
    /// <param name="fileUrl">The id from the upload.</param>
    /// <param name="name">The name for the recording on this client. Must be a plain file name, since it may come from other players.</param>
    /// <param name="callback">Gets whether the download succeeded, the id and the name.</param>
    [Exposed]
    public int downloadFile(string fileUrl, string name, Action<bool, string, string>? callback) =>
        engine is null || !SafePath.IsPlainName(name)
            ? Unknown
            : Await(downloaded, name, callback, "Chorvox download file Error: code = ", engine.DownloadRecordedFile(fileUrl, recordings.PathOf(name), timeout));

    /// <summary>Converts an uploaded recording to text. Returns 0, or an error code if that isn't possible.</summary>
    /// <param name="fileId">The id from the upload.</param>
    /// <param name="callback">Gets whether the conversion succeeded, the id and the text.</param>
    [Exposed]
    public int translateFile(string fileId, Action<bool, string, string>? callback)
    {
        GameLog.Log($"SpeechToText = fileID:{fileId}-----Language----:{language}");
        return engine is null ? Unknown : Await(translated, fileId, callback, "Chorvox translateFile Error:", engine.SpeechToText(fileId, language, timeout));
    }

    [Exposed] public bool checkFileExits(string name) => recordings.IsThere(name);

    [Exposed] public void deleteFile(string name) => recordings.Delete(name);

    // ---- Each frame ------------------------------------------------------------------------------------------

    protected override void OnFrame() => engine?.Poll();

    protected override void OnAppPause(bool paused)
    {
        if (paused) engine?.Pause();
        else engine?.Resume();
    }

    protected override void OnAppQuit()
    {
        if (engine is not null) clearDownloadCache();
        close();
    }

    protected override void OnDestroy()
    {
        close();
        base.OnDestroy();
    }

    // ---- Results from the kit --------------------------------------------------------------------------------

    private void OnKeyApplied(CompleteCode code)
    {
        hasKey = code == CompleteCode.MessageKeyAppliedSucc;
        if (!hasKey) GameLog.LogError($"Chorvox ApplyMessageKey error:{code}");
    }

    private void OnUploaded(CompleteCode code, string path, string id)
    {
        bool isDone = Check("Chorvox OnUploadReccordFileComplete error:", code, CompleteCode.UploadRecordDone);
        uploaded.Next(Recordings.NameOf(path))?.Invoke(isDone, Recordings.NameOf(path), id);
    }

    private void OnDownloaded(CompleteCode code, string path, string id)
    {
        bool isDone = Check("Chorvox OnDownloadRecordFileComplete error:", code, CompleteCode.DownloadRecordDone);
        if (isDone) recordings.Add(Recordings.NameOf(path));
        downloaded.Next(Recordings.NameOf(path))?.Invoke(isDone, id, Recordings.NameOf(path));
    }

    private void OnPlayed(CompleteCode code, string path)
    {
        bool isDone = Check("Chorvox OnPlayRecordFilComplete error:", code, CompleteCode.PlayFileDone);
        played.Next(Recordings.NameOf(path))?.Invoke(isDone, Recordings.NameOf(path));
    }

    private void OnTranslated(CompleteCode code, string id, string text)
    {
        GameLog.Log($"SpeechToTextResult = fileID:{id}----code---{code}-----content----:{text}");
        bool isDone = Check("Chorvox OnSpeechToText error:", code, CompleteCode.STTSucc);
        translated.Next(id)?.Invoke(isDone, id, text);
    }

    private static bool Check(string errorText, CompleteCode code, CompleteCode wanted)
    {
        if (code != wanted) GameLog.LogError($"{errorText}{code}");
        return code == wanted;
    }

    private static int LogIfFailed(string errorText, ErrorNo code)
    {
        if (code != ErrorNo.Succ) GameLog.LogError($"{errorText}{code}");
        return (int)code;
    }

    private static int Await<T>(PendingVoiceRequests<T> waiting, string name, T? callback, string errorText, ErrorNo code) where T : Delegate
    {
        if (code == ErrorNo.Succ) waiting.Add(name, callback);
        return LogIfFailed(errorText, code);
    }

    private bool TryFind(string name, string errorText, string missing, out string path)
    {
        if (recordings.TryFind(name, out path!)) return true;
        GameLog.LogError($"{errorText}{name} not {missing}");
        return false;
    }
}

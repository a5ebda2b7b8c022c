namespace Nimbrel.Chorvox;

/// <summary>Records, uploads, downloads, plays and transcribes voice messages.</summary>
/// <remarks>Longer operations end with an event, which <see cref="Poll"/> raises.</remarks>
public interface INimbrelVoiceEngine
{
    event Action<CompleteCode>? OnApplyMessageKeyCompleteEvent;

    /// <summary>Raised when an upload has ended, with the path of the recording and the id for its download.</summary>
    event Action<CompleteCode, string, string>? OnUploadReccordFileCompleteEvent;

    /// <summary>Raised when a download has ended, with the path of the recording and its id.</summary>
    event Action<CompleteCode, string, string>? OnDownloadRecordFileCompleteEvent;

    /// <summary>Raised when playback has ended, with the path of the recording.</summary>
    event Action<CompleteCode, string>? OnPlayRecordFilCompleteEvent;

    /// <summary>Raised when speech recognition has ended, with the id of the recording and the recognized text.</summary>
    event Action<CompleteCode, string, string>? OnSpeechToTextEvent;

    ErrorNo SetAppInfo(string appID, string appKey, string openID);

    ErrorNo Init();

    ErrorNo SetMode(Mode mode);

    /// <summary>Raises the next event, if there is one. Call it once a frame.</summary>
    ErrorNo Poll();

    ErrorNo Pause();

    ErrorNo Resume();

    ErrorNo ApplyMessageKey(int msTimeout);

    ErrorNo StartRecording(string filePath);

    ErrorNo StopRecording();

    ErrorNo UploadRecordedFile(string filePath, int msTimeout);

    ErrorNo DownloadRecordedFile(string fileID, string downloadFilePath, int msTimeout);

    ErrorNo PlayRecordedFile(string filePath);

    ErrorNo StopPlayFile();

    ErrorNo SpeechToText(string fileID, Language language, int msTimeout);

    ErrorNo SetSpeakerVolume(int vol);

    /// <summary>Writes the size in bytes and the duration in seconds of a recording into the first elements of the arrays.</summary>
    ErrorNo GetFileParam(string filepath, int[] bytes, float[] seconds);

    /// <summary>Sends a command by its number. The kit's vendor defines the numbers, parameters and results.</summary>
    int invoke(uint nCmd, uint nParam1, uint nParam2, uint[]? pOutput);
}

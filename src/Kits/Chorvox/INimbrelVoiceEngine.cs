namespace Nimbrel.Chorvox;

/// <summary>Records, sends, fetches and plays what players say. What takes longer is answered by an event, while the engine is polled.</summary>
public interface INimbrelVoiceEngine
{
    event Action<CompleteCode>? OnApplyMessageKeyCompleteEvent;

    /// <summary>With the path of the recording, and the id by which others get it.</summary>
    event Action<CompleteCode, string, string>? OnUploadReccordFileCompleteEvent;

    /// <summary>With the path of the recording, and its id.</summary>
    event Action<CompleteCode, string, string>? OnDownloadRecordFileCompleteEvent;

    /// <summary>With the path of the recording.</summary>
    event Action<CompleteCode, string>? OnPlayRecordFilCompleteEvent;

    /// <summary>With the id of the recording, and what was said in it.</summary>
    event Action<CompleteCode, string, string>? OnSpeechToTextEvent;

    ErrorNo SetAppInfo(string appID, string appKey, string openID);

    ErrorNo Init();

    ErrorNo SetMode(Mode mode);

    /// <summary>Raises the next event, if there is one. To be called once a frame.</summary>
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

    /// <summary>Writes the size and the length in seconds of a recording into the first places.</summary>
    ErrorNo GetFileParam(string filepath, int[] bytes, float[] seconds);

    /// <summary>Gives the kit a command that only its makers know.</summary>
    int invoke(uint nCmd, uint nParam1, uint nParam2, uint[]? pOutput);
}

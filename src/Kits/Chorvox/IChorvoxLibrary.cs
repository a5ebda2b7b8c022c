namespace Nimbrel.Chorvox;

/// <summary>The voice kit as its library offers it, under its own names. Each entry gives a code, 0 for success.</summary>
public interface IChorvoxLibrary
{
    int Chorvox_CreateInstance();

    int Chorvox_SetAppInfo(string appID, string appKey, string openID);

    int Chorvox_Init();

    int Chorvox_SetMode(int mode);

    /// <summary>Writes the next notice into a buffer: its kind, two numbers, a text and data, the last two with their lengths in front.</summary>
    int Chorvox_Poll(byte[] buffer, int length);

    int Chorvox_Pause();

    int Chorvox_Resume();

    int Chorvox_ApplyMessageKey(int msTimeout);

    int Chorvox_StartRecording(string filePath, bool bOptimized);

    int Chorvox_StopRecording();

    int Chorvox_UploadRecordedFile(string filePath, int msTimeout, bool bPermanent);

    int Chorvox_DownloadRecordedFile(string fileID, string downloadFilePath, int msTimeout, bool bPermanent);

    int Chorvox_PlayRecordedFile(string downloadFilePath);

    int Chorvox_StopPlayFile();

    int Chorvox_SpeechToText(string fileID, int language, int msTimeout);

    int Chorvox_SetSpeakerVolume(int vol);

    /// <summary>Writes the size and the length in seconds of a recording into the first places.</summary>
    int Chorvox_GetFileParam(string filepath, int[] bytes, float[] seconds);

    int Chorvox_invoke(uint nCmd, uint nParam1, uint nParam2, uint[]? pOutput);
}

namespace Nimbrel.Chorvox;

/// <summary>The functions of the voice kit's library, under their own names. Most return an error code, 0 for success.</summary>
public interface IChorvoxLibrary
{
    int Chorvox_CreateInstance();

    int Chorvox_SetAppInfo(string appID, string appKey, string openID);

    int Chorvox_Init();

    int Chorvox_SetMode(int mode);

    /// <summary>Writes the next notification into a buffer. Returns <see cref="ErrorNo.PollMsgNo"/> if there is none.</summary>
    /// <param name="buffer">Receives the notification's type, its <see cref="CompleteCode"/>, an unused number, a text and data. The text and
    /// the data have a length prefix.</param>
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

    /// <summary>Writes the size in bytes and the duration in seconds of a recording into the first elements of the arrays.</summary>
    int Chorvox_GetFileParam(string filepath, int[] bytes, float[] seconds);

    int Chorvox_invoke(uint nCmd, uint nParam1, uint nParam2, uint[]? pOutput);
}

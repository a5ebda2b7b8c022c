/*
 * Records, plays, uploads and downloads voice messages, and reports results through a queue that
 * the caller must poll. Calls return a status at once; the outcome of a transfer, or the end of
 * playback, becomes a notification, which Chorvox_Poll hands out one at a time as bytes. Transfers
 * run one after another on background threads, whereas recording and playback run on the caller's
 * thread and share the fields for the current file and sound. VoiceFile converts between samples
 * and file bytes, and checks files before they are played or stored.
 */
using System.Collections.Concurrent;
using System.Text;
using Engine.Audio;
using Nimbrel.Chorvox;

namespace Nimbrel.Local;

/// <summary>The local stand-in for the voice kit: the engine records and plays, and the game server stores the recordings.</summary>
/// <param name="address">The URL for uploads and downloads, such as "http://127.0.0.1:7351/"; empty if there is no server.</param>
public sealed class LocalVoiceKit(string address) : IChorvoxLibrary
{
    private const string Bus = "bus:/Voice";

    /// <summary>
    /// The limit of 1,048,576 bytes leaves room for the longest valid voice file: 60 s at 16,000
    /// samples per second and 4 bits each, plus 8 header bytes, makes 480,008 bytes. A larger
    /// response fails the request.
    /// </summary>
    private static readonly HttpClient http = new() { MaxResponseContentBufferSize = 1 << 20 };

    /// <summary>Lower volumes for other sounds while a voice message plays, so that it can be understood (ducking).</summary>
    private static readonly List<BusLevel> ducking = [new() { Bus = "bus:/Fx", Volume = 0.4f }, new() { Bus = "bus:/Nature", Volume = 0.4f }, new() { Bus = "bus:/Music", Volume = 0.4f }];

    private readonly TaskQueue tasks = new();
    /// <summary>
    /// Concurrent, because transfer tasks add to it on background threads while the polling thread
    /// takes from it.
    /// </summary>
    private readonly ConcurrentQueue<Notification> notifications = new();
    private string recordingFile = "";
    private string playingFile = "";
    /// <summary>
    /// Not null from the start of playback until EndPlaying, which also destroys the clip in
    /// "speech". That clip must outlive the sound that plays it.
    /// </summary>
    private Sound? playing;
    private AudioClip? speech;

    /// <summary>
    /// Text holds the file path, or the file ID for speech recognition. Data is filled only by
    /// transfers: with the server's reply after an upload, or the file ID for a download.
    /// </summary>
    private readonly record struct Notification(int Kind, CompleteCode Code, string Text, string Data = "");

    // ---- The kit itself --------------------------------------------------------------------------------------

    public int Chorvox_CreateInstance() => 0;

    public int Chorvox_SetAppInfo(string appID, string appKey, string openID) => 0;

    public int Chorvox_Init() => 0;

    public int Chorvox_SetMode(int mode) => 0;

    public int Chorvox_Pause() => 0;

    public int Chorvox_Resume() => 0;

    public int Chorvox_invoke(uint nCmd, uint nParam1, uint nParam2, uint[]? pOutput) => 0;

    public int Chorvox_ApplyMessageKey(int msTimeout)
    {
        notifications.Enqueue(new Notification(6, CompleteCode.MessageKeyAppliedSucc, ""));
        return 0;
    }

    public int Chorvox_Poll(byte[] buffer, int length)
    {
        // Nothing signals the end of a sound, so it is detected here. This comes before the
        // dequeue so that the same call can already deliver the notification if no other is
        // waiting.
        if (playing is { State: SoundState.Stopped }) EndPlaying();
        if (!notifications.TryDequeue(out var notification)) return (int)ErrorNo.PollMsgNo;
        byte[] text = Encoding.UTF8.GetBytes(notification.Text), data = Encoding.UTF8.GetBytes(notification.Data);
        // The 20 bytes are five 4-byte integers: kind, code, a zero and the two lengths. A text of
        // 3 bytes without data thus needs 23 bytes.
        if (text.Length + data.Length + 20 > length) return (int)ErrorNo.PollBuffErr;
        using var writer = new BinaryWriter(new MemoryStream(buffer, 0, length));
        writer.Write(notification.Kind);
        writer.Write((int)notification.Code);
        writer.Write(0);
        // The length counts UTF-8 bytes, not characters, so "é" counts as 2.
        writer.Write(text.Length);
        writer.Write(text);
        writer.Write(data.Length);
        writer.Write(data);
        return 0;
    }

    // ---- Recording -------------------------------------------------------------------------------------------

    public int Chorvox_StartRecording(string filePath, bool bOptimized)
    {
        // Kept until Chorvox_StopRecording, which writes the file; nothing is written to the path
        // before then.
        recordingFile = filePath;
        return (int)(SoundRecorder.Start() ? ErrorNo.Succ : ErrorNo.PermissionMicErr);
    }

    public int Chorvox_StopRecording()
    {
        if (SoundRecorder.Stop() is not { } clip) return (int)ErrorNo.RecordingErr;
        EngineObject.Destroy(clip);
        try
        {
            // A short press can end before the microphone has delivered a sample, but a voice file needs one.
            File.WriteAllBytes(recordingFile, VoiceFile.Pack(clip.FrameCount > 0 ? clip.Samples : [0]));
            return 0;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The recording {recordingFile} can't be saved: {exception.Message}");
            return (int)ErrorNo.PathAccessErr;
        }
    }

    public int Chorvox_GetFileParam(string filepath, int[] bytes, float[] seconds)
    {
        if (!TryRead(filepath, out byte[] file)) return (int)ErrorNo.OpenFileErr;
        (bytes[0], seconds[0]) = (file.Length, VoiceFile.LengthOf(file));
        return 0;
    }

    /// <summary>Accepts the request, which then always ends with a failure: there is no speech recognition here.</summary>
    public int Chorvox_SpeechToText(string fileID, int language, int msTimeout)
    {
        notifications.Enqueue(new Notification(8, CompleteCode.STTAPIErr, fileID));
        return 0;
    }

    // ---- Playback --------------------------------------------------------------------------------------------

    public int Chorvox_PlayRecordedFile(string downloadFilePath)
    {
        // Must come before playingFile changes, since the notification for an interrupted message
        // carries the old path.
        Chorvox_StopPlayFile();
        if (!TryRead(downloadFilePath, out byte[] file)) return (int)ErrorNo.OpenFileErr;
        speech = new AudioClip(VoiceFile.Unpack(file), VoiceFile.Rate) { Name = "Voice" };
        playingFile = downloadFilePath;
        playing = Sounds.Create(new SoundEvent { Path = "event:/Voice", Bus = Bus, Choices = [new() { Clips = [speech] }], Levels = ducking });
        playing.Start();
        return 0;
    }

    public int Chorvox_StopPlayFile()
    {
        playing?.Stop(fadesOut: false);
        // Ends playback here rather than at the next poll. As "playing" is null afterwards, the
        // poll can't report the same message a second time.
        if (playing is not null) EndPlaying();
        return 0;
    }

    /// <param name="vol">From 0 to 100.</param>
    public int Chorvox_SetSpeakerVolume(int vol)
    {
        // Dividing by 100f keeps the fraction: 40 gives 0.4, and 150 is clamped to 1.
        Sounds.GetBus(Bus).Volume = Math.Clamp(vol, 0, 100) / 100f;
        return 0;
    }

    private void EndPlaying()
    {
        EngineObject.Destroy(speech);
        playing = null;
        notifications.Enqueue(new Notification(7, CompleteCode.PlayFileDone, playingFile));
    }

    // ---- Upload and download ---------------------------------------------------------------------------------

    public int Chorvox_UploadRecordedFile(string filePath, int msTimeout, bool bPermanent) => Transfer(3, CompleteCode.UploadRecordDone, CompleteCode.UploadRecordError, filePath, "", () =>
    {
        // The file is read within the queued task, so a missing file shows up as a failure
        // notification, not in the return value.
        using var request = new HttpRequestMessage(HttpMethod.Post, address) { Content = new ByteArrayContent(File.ReadAllBytes(filePath)) };
        return Encoding.UTF8.GetString(Send(request, msTimeout));
    });

    public int Chorvox_DownloadRecordedFile(string fileID, string downloadFilePath, int msTimeout, bool bPermanent) => Transfer(4, CompleteCode.DownloadRecordDone, CompleteCode.DownloadRecordError, downloadFilePath, fileID, () =>
    {
        // Escaping keeps the ID a single path segment: "a/b" becomes "a%2Fb". The address must
        // therefore end with its own slash.
        using var request = new HttpRequestMessage(HttpMethod.Get, address + Uri.EscapeDataString(fileID));
        byte[] file = Send(request, msTimeout);
        // Checked before writing, so that an invalid response can't replace a file already at the
        // path.
        if (!VoiceFile.IsSound(file)) throw new InvalidDataException("The server's response is not a valid recording.");
        File.WriteAllBytes(downloadFilePath, file);
        return fileID;
    });

    /// <summary>
    /// Returns 0 once the transfer is queued, which says nothing about its success. Without a
    /// server address it returns an error and queues no notification.
    /// </summary>
    private int Transfer(int kind, CompleteCode done, CompleteCode failed, string path, string id, Func<string> transfer)
    {
        if (address.Length == 0) return (int)ErrorNo.BadServer;
        tasks.Run(() =>
        {
            try
            {
                // transfer() runs before the notification is created, so if it throws, only the
                // failure below is queued.
                notifications.Enqueue(new Notification(kind, done, path, transfer()));
            }
            catch (Exception exception) when (exception is HttpRequestException or OperationCanceledException or IOException or UnauthorizedAccessException or InvalidDataException)
            {
                Log.Warning($"The upload or download of the recording {path} failed: {exception.Message}");
                notifications.Enqueue(new Notification(kind, failed, path, id));
            }
        });
        return 0;
    }

    private static byte[] Send(HttpRequestMessage request, int msTimeout)
    {
        // One time limit covers the request and the reading of its content. When it runs out, an
        // OperationCanceledException reaches Transfer, which reports a failure.
        using var timeout = new CancellationTokenSource(msTimeout);
        using var response = http.Send(request, timeout.Token);
        response.EnsureSuccessStatusCode();
        using var content = new MemoryStream();
        response.Content.ReadAsStream(timeout.Token).CopyTo(content);
        return content.ToArray();
    }

    private static bool TryRead(string path, out byte[] file)
    {
        try
        {
            file = File.ReadAllBytes(path);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // An empty array is shorter than the header, so the check below returns false for an
            // unreadable file just as for an invalid one.
            file = [];
        }

        return VoiceFile.IsSound(file);
    }
}

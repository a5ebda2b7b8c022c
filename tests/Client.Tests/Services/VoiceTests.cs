/*
 * Tests the voice features from the engine wrapper up to the manager, and the packing of
 * recordings. Most tests replace the static native library with a mock that notes the calls and
 * hands out queued notifications, one for each poll. A test queues a result with Tell and runs
 * frames until the manager has fetched it and called the matching callback. The test of a failed
 * save uses the local kit instead, because it needs real file access.
 */
using System.Reflection;
using System.Text;
using KX;
using KX.Manager;
using Nimbrel.Chorvox;
using Nimbrel.Local;

namespace Client.Tests.Services;

public sealed class VoiceTests : IDisposable
{
    /// <summary>
    /// The library is static and thus outlives the test, so it is saved here before the constructor
    /// replaces it.
    /// </summary>
    private readonly IChorvoxLibrary? libraryBefore = NimbrelVoice.Library;
    private readonly TemporaryGame game = new();
    private readonly VoiceKit kit;

    public VoiceTests()
    {
        // The created proxy implements the interface and derives from VoiceKit, so the same object
        // can be cast to reach its lists.
        NimbrelVoice.Library = DispatchProxy.Create<IChorvoxLibrary, VoiceKit>();
        kit = (VoiceKit)NimbrelVoice.Library;
    }

    public void Dispose()
    {
        game.Dispose();
        NimbrelVoice.Library = libraryBefore;
    }

    [Fact]
    public void The_voice_engine_refuses_calls_in_the_wrong_order()
    {
        var engine = new NimbrelVoiceEngine();
        Assert.Equal((ErrorNo.NeedSetAppInfo, ErrorNo.NeedInit), (engine.Init(), engine.SetMode(Mode.Messages)));
        engine.SetAppInfo("1", "key", "ada");
        Assert.Equal((ErrorNo.Succ, ErrorNo.Succ), (engine.Init(), engine.Init()));
        // The refused calls and the second Init don't reach the library.
        Assert.Equal(["CreateInstance", "SetAppInfo", "Init"], kit.Asked);
    }

    [Fact]
    public void Each_poll_of_the_voice_engine_processes_one_message_and_reports_a_damaged_one()
    {
        var engine = new NimbrelVoiceEngine();
        var heard = new List<string>();
        engine.OnUploadReccordFileCompleteEvent += (code, path, id) => heard.Add($"{code} {path} {id}");
        // A notification of another kind is also processed successfully, but must not raise the
        // upload event.
        kit.Tell(1, 0, "a room", "");
        kit.Tell(3, CompleteCode.UploadRecordDone, "ä.dat", "");
        // After the kind and 8 more bytes comes the length of the text, here -5, which can't be
        // read.
        kit.Notices.Enqueue([.. BitConverter.GetBytes(3), .. new byte[8], .. BitConverter.GetBytes(-5)]);
        // The fourth poll finds the queue empty. The mock answers PollMsgNo, which the engine
        // reports as success.
        Assert.Equal([ErrorNo.Succ, ErrorNo.Succ, ErrorNo.PollMsgParseErr, ErrorNo.Succ], [engine.Poll(), engine.Poll(), engine.Poll(), engine.Poll()]);
        Assert.Equal(["UploadRecordDone ä.dat "], heard);
    }

    [Fact]
    public void Each_voice_recording_playback_upload_and_download_passes_its_result_to_its_own_callback()
    {
        game.Add<ChorvoxManager>();
        var voice = AppFacade.voiceManager;
        var heard = new List<string>();
        voice.ChorvoxInit("ada", 1000);
        Assert.Equal(0, voice.startRecord(out string name, (isDone, _, path, seconds) => heard.Add($"{isDone} {Path.GetFileName(path)} {seconds}")));
        voice.stopRecord();
        // The callback has run within stopRecord, without a frame in between. The 2.5 seconds come
        // from the mock's GetFileParam.
        Assert.Equal([$"True {name}.dat 2.5"], heard);

        // The recording can also be played and uploaded afterwards.
        Assert.Equal(0, voice.playFile(name, (isDone, played) => heard.Add($"{isDone} {played == name}")));
        Assert.Equal(0, voice.uploadFile(name, (isDone, _, id) => heard.Add($"{isDone} {id}")));
        Assert.Equal(0, voice.downloadFile("id 7", "seven", (isDone, id, _) => heard.Add($"{isDone} {id}")));
        // The first name would lead out of the voice folder, and the second belongs to a download
        // whose result hasn't arrived yet.
        Assert.Equal((-1, -1), (voice.downloadFile("id 8", "../../eight", null), voice.playFile("seven", null)));
        heard.Clear();
        // The results arrive in another order than the requests, so they can't be matched by
        // position. Kind 4 is a download, 3 an upload and 7 a playback.
        kit.Tell(4, CompleteCode.DownloadRecordError, $"{Folders.Lasting}/voice/seven.dat", "id 7");
        kit.Tell(3, CompleteCode.UploadRecordDone, $"{Folders.Lasting}/voice/{name}.dat", "id 9");
        kit.Tell(7, CompleteCode.PlayFileDone, $"{Folders.Lasting}/voice/{name}.dat", "");
        while (kit.Notices.Count > 0) GameLoop.RunFrame(0.01);
        Assert.Equal(["False id 7", "True id 9", "True True"], heard);

        // A second playback stops the first one, so the callbacks are called in their order.
        heard.Clear();
        voice.playFile(name, (_, _) => heard.Add("first"));
        voice.playFile(name, (_, _) => heard.Add("second"));
        // Both playbacks use the same file, so the path doesn't tell which callback a notification
        // belongs to.
        for (int i = 0; i < 2; i++) kit.Tell(7, CompleteCode.PlayFileDone, $"{Folders.Lasting}/voice/{name}.dat", "");
        while (kit.Notices.Count > 0) GameLoop.RunFrame(0.01);
        Assert.Equal(["first", "second"], heard);

        // So does a second recording.
        heard.Clear();
        voice.startRecord(out _, (_, _, _, _) => heard.Add("first"));
        voice.startRecord(out _, (_, _, _, _) => heard.Add("second"));
        voice.stopRecord();
        Assert.Equal(["first", "second"], heard);
    }

    [Fact]
    public void Clearing_the_voice_cache_or_closing_the_manager_stops_the_recording()
    {
        game.Add<ChorvoxManager>();
        var voice = AppFacade.voiceManager;
        voice.ChorvoxInit("ada", 1000);
        // A recording in progress has to end before its folder is deleted.
        voice.startRecord(out _, null);
        // Drops the calls made so far, so that the list shows just what clearing the cache asks
        // for.
        kit.Asked.Clear();
        voice.clearDownloadCache();
        Assert.Equal(["StopRecording"], kit.Asked);

        voice.startRecord(out _, null);
        voice.close();
        // The search begins at the last start, since the stop from clearing the cache is still in
        // the list.
        Assert.Contains("StopRecording", kit.Asked[kit.Asked.LastIndexOf("StartRecording")..]);
    }

    [Fact]
    public void A_recording_that_cannot_be_saved_ends_with_a_failure()
    {
        // Dispose still restores the earlier library, as that was saved before the mock was set.
        NimbrelVoice.Library = new LocalVoiceKit("");
        game.Add<ChorvoxManager>();
        var voice = AppFacade.voiceManager;
        bool? isDone = null;
        voice.ChorvoxInit("ada", 1000);
        Assert.Equal(0, voice.startRecord(out _, (success, _, _, _) => isDone = success));
        // Deleting the folder during the recording leaves no place to write the file when it
        // stops.
        Folders.Delete(Path.Combine(Folders.Lasting, "voice"));
        Thread.Sleep(100);
        Assert.Equal((int)ErrorNo.PathAccessErr, voice.stopRecord());
        // The value starts as null, which also fails this check, so the callback must really have
        // been called.
        Assert.False(isDone);
    }

    [Fact]
    public void Speech_is_compressed_to_a_quarter_with_little_loss()
    {
        short[] speech = [.. Enumerable.Range(0, VoiceFile.Rate + 1).Select(static i => (short)(9000 * Math.Sin(i * 0.2)))];
        byte[] file = VoiceFile.Pack(speech);
        Assert.True(VoiceFile.IsSound(file) && !VoiceFile.IsSound(file.AsSpan(1)) && !VoiceFile.IsSound(file.AsSpan(0, 500)));
        // A sample takes 2 bytes and is packed into 4 bits: 100 samples shrink from 200 bytes to
        // 50. Up to 9 bytes more are allowed.
        Assert.InRange(file.Length, speech.Length / 2, (speech.Length / 2) + 9);
        short[] heard = VoiceFile.Unpack(file);
        Assert.Equal(speech.Length, heard.Length);
        // The first 200 samples are skipped; after them, an error of a tenth of the amplitude of
        // 9000 is accepted.
        Assert.InRange(speech.Zip(heard).Skip(200).Max(static pair => Math.Abs(pair.First - pair.Second)), 0, 900);
    }

    /// <summary>A mock of the voice kit, which records the calls and returns the notifications that a test has queued.</summary>
    public class VoiceKit : DispatchProxy
    {
        public List<string> Asked { get; } = [];

        public Queue<byte[]> Notices { get; } = [];

        public void Tell(int kind, CompleteCode code, string text, string data)
        {
            byte[] words = Encoding.UTF8.GetBytes(text), more = Encoding.UTF8.GetBytes(data);
            // The layout is kind, code, 4 unused bytes, then text and data, each after its length
            // in bytes. For example, "ä.dat" takes 6 bytes, so with empty data the notification
            // has 16 + 6 + 4 = 26.
            Notices.Enqueue([.. BitConverter.GetBytes(kind), .. BitConverter.GetBytes((int)code), .. new byte[4], .. BitConverter.GetBytes(words.Length), .. words, .. BitConverter.GetBytes(more.Length), .. more]);
        }

        protected override object Invoke(MethodInfo? method, object?[]? arguments)
        {
            string name = method!.Name["Chorvox_".Length..];
            if (name == "GetFileParam") ((float[])arguments![2]!)[0] = 2.5f;
            // Polls are not noted, since running frames would fill the list with them. A
            // notification is copied to the start of the caller's buffer, which has to be large
            // enough for it.
            if (name != "Poll") Asked.Add(name);
            else if (!Notices.TryDequeue(out byte[]? notice)) return (int)ErrorNo.PollMsgNo;
            else notice.CopyTo((byte[])arguments![0]!, 0);
            // The engine takes 0 as success. The proxy unboxes this value, so it must fit the
            // return type of the called method.
            return 0;
        }
    }
}

using Engine.Graphics;

namespace Engine.Media;

/// <summary>Plays a video into a texture. Videos are animated WebP images, without sound.</summary>
[Exposed]
public sealed class VideoPlayer : Behaviour
{
    private WebCall? call;
    private VideoReader? reader;
    private double shownUntil;
    private float shownFor;
    private bool isLast;

    /// <summary>Raised when the first frame is available.</summary>
    [Exposed] public event Action? Prepared;

    /// <summary>Raised when playback ends: after the last frame of a video that doesn't loop, or early at a damaged frame.</summary>
    [Exposed] public event Action? Ended;

    /// <summary>Raised when the video can't be loaded or has no valid frame. The player stays stopped until it is started again.</summary>
    [Exposed] public event Action? Failed;

    /// <summary>The video's address: on the web, or among the game's files, as "packaged://videos/valley.webp". A change stops playback.</summary>
    [Exposed, Stored]
    public string Address
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Close();
        }
    } = "";

    [Exposed, Stored] public bool IsLooping { get; set; }

    /// <summary>The current frame; null until the video is prepared.</summary>
    [Exposed] public Texture2D? Texture { get; private set; }

    [Exposed] public bool IsPlaying { get; private set; }

    /// <summary>Starts to load the video. <see cref="Prepared"/> is raised when its first frame is available.</summary>
    [Exposed] public void Prepare() => call ??= WebCall.Get(Address).Send();

    /// <summary>Starts or resumes playback; after the last frame, from the beginning. Loads the video if necessary.</summary>
    [Exposed]
    public void Play()
    {
        Prepare();
        IsPlaying = true;
        shownUntil = Time.RealTime + shownFor;
    }

    [Exposed] public void Pause() => IsPlaying = false;

    protected internal override void OnFrame()
    {
        if (reader is null && call is { IsDone: true }) Open(call);
        if (reader is null) return;
        if (!Texture)
        {
            if (ShowNext()) Prepared?.Invoke();
            else if (reader.IsOver) Fail("It has no valid frame.");
        }

        while (IsPlaying && Texture && Time.RealTime >= shownUntil)
        {
            if ((isLast && !IsLooping) || reader.IsOver)
            {
                isLast = IsPlaying = false;
                shownFor = 0;
                if (reader.IsOver) Open(call!);
                Ended?.Invoke();
            }
            else if (!ShowNext())
            {
                // The decoder is behind. The delay is not made up for.
                shownUntil = Time.RealTime;
                return;
            }
        }
    }

    protected internal override void OnDestroy() => Close();

    private void Close()
    {
        call?.Dispose();
        reader?.Dispose();
        Destroy(Texture);
        (call, reader, Texture, shownFor, isLast, IsPlaying) = (null, null, null, 0, false, false);
    }

    /// <summary>Starts to decode a loaded video from its first frame. Playback fails if the request did or the file is invalid.</summary>
    private void Open(WebCall response)
    {
        reader?.Dispose();
        try
        {
            reader = new VideoReader(response.Error is null ? response.Data.Span : throw new InvalidDataException(response.Error));
        }
        catch (InvalidDataException exception)
        {
            Fail(exception.Message);
        }
    }

    private void Fail(string reason)
    {
        Log.Warning($"The video {Secrets.WithoutQuery(Address)} can't be played: {reason}");
        Close();
        Failed?.Invoke();
    }

    private bool ShowNext()
    {
        if (!reader!.TryTake(out var frame)) return false;
        Texture = Texture.OrNull() ?? new Texture2D(reader.Width, reader.Height) { Name = "Video" };
        Texture.SetData(frame.Pixels);
        reader.Return(frame);
        (shownFor, isLast) = (frame.Seconds, frame.IsLast);
        shownUntil += shownFor;
        return true;
    }
}

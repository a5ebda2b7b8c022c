using Engine.Graphics;

namespace Engine.Media;

/// <summary>Plays a video into a texture. Videos are animated WebP images, without sound.</summary>
[Exposed]
public sealed class VideoPlayer : Behaviour
{
    private WebCall? call;
    private FilmReader? film;
    private double shownUntil;
    private float shownFor;
    private bool isLast;

    /// <summary>Raised when the first frame is available.</summary>
    [Exposed] public event Action? Prepared;

    /// <summary>Raised when the video was played to its end.</summary>
    [Exposed] public event Action? Ended;

    /// <summary>Raised when the video can't be loaded or has no valid frame. The player stays stopped until it is started again.</summary>
    [Exposed] public event Action? Failed;

    /// <summary>The video's address: on the web, or among the game's files, as "packaged://videos/valley.webp".</summary>
    [Exposed, Stored]
    public string Address
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            LetGo();
        }
    } = "";

    [Exposed, Stored] public bool IsLooping { get; set; }

    /// <summary>The current frame; null until the video is prepared.</summary>
    [Exposed] public Texture2D? Texture { get; private set; }

    [Exposed] public bool IsPlaying { get; private set; }

    /// <summary>Loads the video and shows its first frame.</summary>
    [Exposed] public void Prepare() => call ??= WebCall.Get(Address).Send();

    /// <summary>Starts or resumes playback; after the end, it starts from the beginning.</summary>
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
        if (film is null && call is { IsDone: true }) Open(call);
        if (film is null) return;
        if (!Texture)
        {
            if (ShowNext()) Prepared?.Invoke();
            else if (film.IsOver) Fail("It has no valid frame.");
        }

        while (IsPlaying && Texture && Time.RealTime >= shownUntil)
        {
            if ((isLast && !IsLooping) || film.IsOver)
            {
                isLast = IsPlaying = false;
                shownFor = 0;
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

    protected internal override void OnDestroy() => LetGo();

    private void LetGo()
    {
        call?.Dispose();
        film?.Dispose();
        Destroy(Texture);
        (call, film, Texture, shownFor, isLast, IsPlaying) = (null, null, null, 0, false, false);
    }

    private void Open(WebCall answer)
    {
        try
        {
            film = new FilmReader(answer.Error is null ? answer.Data.Span : throw new InvalidDataException(answer.Error));
        }
        catch (InvalidDataException exception)
        {
            Fail(exception.Message);
        }
    }

    private void Fail(string reason)
    {
        Log.Warning($"The video {Secrets.WithoutQuery(Address)} can't be played: {reason}");
        LetGo();
        Failed?.Invoke();
    }

    private bool ShowNext()
    {
        if (!film!.TryTake(out var picture)) return false;
        Texture = Texture.OrNull() ?? new Texture2D(film.Width, film.Height) { Name = "Video" };
        Texture.SetData(picture.Pixels);
        film.Return(picture);
        (shownFor, isLast) = (picture.Seconds, picture.IsLast);
        shownUntil += shownFor;
        return true;
    }
}

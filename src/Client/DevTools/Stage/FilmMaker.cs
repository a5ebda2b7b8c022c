using System.Collections;
using Engine.Graphics;
using Engine.Media;
using KX.Manager;

namespace KX.Utility;

/// <summary>Records a video of the game. Game time advances evenly, however long each frame takes.</summary>
[Exposed]
public sealed class FilmMaker : Behaviour
{
    private const float Quality = 70;

    /// <summary>Records a video from now on, and saves it in the WebP format with the player's screenshots.</summary>
    /// <param name="rate">The frame rate of the video, per second.</param>
    /// <param name="move">Called before each frame with the progress of the video, from 0 to just below 1.</param>
    /// <param name="whenDone">Called at the end, even if the name is invalid and nothing was saved.</param>
    [Exposed]
    public static void Make(string name, float seconds, int rate, Action<float> move, Action whenDone)
    {
        var maker = new GameObject(nameof(FilmMaker)).AddComponent<FilmMaker>();
        maker.StartRoutine(maker.Record(name, (int)(seconds * rate), rate, move, whenDone));
    }

    protected override void OnDestroy() => Time.FrameLength = 0;

    private IEnumerator Record(string name, int count, int rate, Action<float> move, Action whenDone)
    {
        var video = new VideoWriter(rate, Quality);
        var frame = new Texture2D(Screen.Width, Screen.Height);
        // A fixed frame time, so that wind and water have their normal speed when the video is played.
        Time.FrameLength = 1.0 / rate;
        for (int i = 0; i < count; i++)
        {
            move(i / (float)count);
            yield return WaitEndOfFrame.Instance;
            frame.ReadFromScreen();
            video.Add(frame);
        }

        Destroy(frame);
        if (PictureFiles.Find(PictureFiles.Screenshots, name) is { } file) SafeFile.Write(Path.ChangeExtension(file, "webp"), video.Finish());
        Destroy(GameObject);
        whenDone();
    }
}

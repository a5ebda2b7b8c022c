using System.Collections;
using Engine.Graphics;
using Engine.Media;
using KX.Manager;

namespace KX.Utility;

/// <summary>Makes a film of what the game shows. Each picture may take as long as it likes.</summary>
[Exposed]
public sealed class FilmMaker : Behaviour
{
    private const float Quality = 70;

    /// <summary>Keeps the film among the player's pictures.</summary>
    /// <param name="rate">Pictures a second.</param>
    /// <param name="move">Is told before each picture how far the film is, 0 to 1.</param>
    /// <param name="whenDone">Hears when the file is there.</param>
    [Exposed]
    public static void Make(string name, float seconds, int rate, Action<float> move, Action whenDone)
    {
        var maker = new GameObject(nameof(FilmMaker)).AddComponent<FilmMaker>();
        maker.StartRoutine(maker.Shoot(name, (int)(seconds * rate), rate, move, whenDone));
    }

    protected override void OnDestroy() => Time.FrameLength = 0;

    private IEnumerator Shoot(string name, int count, int rate, Action<float> move, Action whenDone)
    {
        var video = new VideoWriter(rate, Quality);
        var picture = new Texture2D(Screen.Width, Screen.Height);
        // Wind and water go on as they will when it is played.
        Time.FrameLength = 1.0 / rate;
        for (int i = 0; i < count; i++)
        {
            move(i / (float)count);
            yield return WaitEndOfFrame.Instance;
            picture.ReadFromScreen();
            video.Add(picture);
        }

        Destroy(picture);
        if (PictureFiles.Find(PictureFiles.Screenshots, name) is { } file) SafeFile.Write(Path.ChangeExtension(file, "webp"), video.Finish());
        Destroy(GameObject);
        whenDone();
    }
}

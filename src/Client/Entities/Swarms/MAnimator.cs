using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Utility;

namespace KX;

/// <summary>Plays the baked vertex animations of a model without bones. Its owner calls <see cref="UpdateTick"/>.</summary>
public sealed class MAnimator : Behaviour
{
    /// <summary>The number of steps in a cross-fade for each second of its duration. Each update performs one step.</summary>
    private const int fps = 30;

    private static Vector3[] blended = [];

    private readonly Dictionary<string, MAnimationData> clips = [];
    private readonly Dictionary<string, Transform> expts = [];
    private MeshRenderer? meshFilter;
    private PoseMeshCache? meshes;
    private MAnimationData? current;
    private int currentFrame;
    private double lastFrameTime;

    /// <summary>The vertices of the pose from which the cross-fade starts.</summary>
    private Vector3[] fromFrame = [];

    /// <summary>The mesh that the cross-fade changes; null while there is none.</summary>
    private Mesh? crossFadeMesh;

    /// <summary>The number of steps of the cross-fade that are done, and their total number.</summary>
    private int fadeFrame, framesNeeded;

    /// <summary>The id of the swarm monster to which this animator belongs.</summary>
    public long gbid { get; set; }

    /// <summary>Baked frames per second. At 0 the current pose stays.</summary>
    public float speed { get; set; } = 20;

    /// <summary>The value that <see cref="speed"/> gets after the spawn animation, in baked frames per second.</summary>
    public float tempSpeed { get; set; } = 12;

    public GameObject? shadow { get; private set; }

    /// <summary>Raised with an animation's name whenever it starts again or, if it doesn't repeat, in every update from its end on.</summary>
    public Action<string>? OnAnimationFinished { get; set; }

    /// <summary>The name of the current animation.</summary>
    internal string Playing => current.OrNull()?.Name ?? "";

    /// <summary>Progress of the current animation, 0 to 1. Reaches 1 in the last frame but one. 0 during a cross-fade.</summary>
    public float Progress => !current || crossFadeMesh ? 0 : MathF.Min(1, currentFrame / MathF.Max(1, current.frameCount - 2));

    /// <summary>Whether the animation of that name repeats.</summary>
    public static bool loop(string name) => name.Contains("idle") || name.Contains("walk") || name.Contains("run") || name.Contains("right") || name.Contains("left");

    protected override void OnAdded()
    {
        var data = GetComponent<MAnimatorData>();
        foreach (var clip in data.OrNull()?.animations ?? [])
            if (clip) clips.TryAdd(clip.Name, clip);
        if (clips.Count == 0 || !data!.baseMesh)
        {
            GameLog.LogError($"No animations for MeshAnimator on object: {GameObject.Name}. Disabling.");
            Enabled = false;
            return;
        }

        meshes = PoseMeshCache.Acquire(data.baseMesh);
        meshFilter = GameObject.GetOrAddComponent<MeshRenderer>();
        shadow = Transform.Find("shadow").OrNull()?.GameObject;
        Play((data.default_animation.OrNull() ?? clips.Values.First()).Name);
    }

    protected override void OnDestroy()
    {
        if (meshes is null) return;
        EndFade();
        meshes.Release();
        Messager.BroadcastMeshAnimator(SwarmMessage.Gone, gbid);
    }

    /// <summary>Starts an animation without a transition. An unknown one changes nothing, and is logged.</summary>
    public void Play(string name)
    {
        if (Find(name) is not { } clip) return;
        EndFade();
        Begin(clip);
        Show(0);
    }

    /// <summary>Cross-fades to an animation. An unknown one changes nothing, and is logged.</summary>
    /// <param name="duration">In seconds at 30 updates per second. More updates shorten the cross-fade.</param>
    public void Crossfade(string name, float duration)
    {
        if (Find(name) is not { } clip) return;
        var shown = meshFilter!.Mesh!.Vertices;
        if (fromFrame.Length != shown.Length) fromFrame = new Vector3[shown.Length];
        shown.CopyTo(fromFrame);
        if (!crossFadeMesh) crossFadeMesh = meshes!.Rent();
        crossFadeMesh.Normals = meshes!.Get(clip, 0).Normals;
        (fadeFrame, framesNeeded) = (0, (int)(fps * duration));
        Begin(clip);
    }

    public void UpdateTick(double time)
    {
        if (speed == 0 || !current) return;
        if (crossFadeMesh && fadeFrame < framesNeeded)
        {
            Fade();
            return;
        }

        EndFade();
        int frame = Math.Clamp((int)((time - lastFrameTime) * speed), 0, current.frameCount - 1);
        if (frame != currentFrame) Show(frame);
        if (frame < current.frameCount - 1) return;
        if (loop(current.Name)) (currentFrame, lastFrameTime) = (0, time);
        OnAnimationFinished?.Invoke(current.Name);
    }

    private MAnimationData? Find(string name)
    {
        if (clips.TryGetValue(name, out var clip)) return clip;
        if (meshes is not null) MissingNames.Report("animation", name, meshes.Name);
        return null;
    }

    private void Begin(MAnimationData clip)
    {
        (current, currentFrame, lastFrameTime) = (clip, 0, Time.GameTime);
        PlayedContent.Add(meshes!.Name, clip.Name);
    }

    private void Show(int frame)
    {
        currentFrame = frame;
        meshFilter!.Mesh = meshes!.Get(current!, frame);
        if (current!.exposed.Length > 0) MoveExposed();
    }

    private void Fade()
    {
        var toFrame = current!.GetP(0);
        if (blended.Length < toFrame.Length) blended = new Vector3[toFrame.Length];
        float progress = (float)fadeFrame++ / framesNeeded;
        for (int i = 0; i < toFrame.Length; i++) blended[i] = Vector3.Lerp(fromFrame[i], toFrame[i], progress);
        crossFadeMesh!.Vertices = blended.AsSpan(0, toFrame.Length);
        meshFilter!.Mesh = crossFadeMesh;
    }

    private void EndFade()
    {
        if (!crossFadeMesh) return;
        meshes!.Return(crossFadeMesh);
        crossFadeMesh = null;
        currentFrame = -1;
    }

    private void MoveExposed()
    {
        var places = current!.GetM(currentFrame);
        for (int i = 0; i < places.Length; i++)
        {
            string path = current.exposed[i];
            if (!expts.TryGetValue(path, out var part))
            {
                if (Transform.Find(path) is { } found) expts[path] = part = found;
                else MissingNames.Report("child object", path, GameObject.Name);
            }

            if (!part || !Matrix4x4.Decompose(places[i], out var scale, out var turn, out var place)) continue;
            (part.LocalPosition, part.LocalRotation, part.LocalScale) = (place, turn, scale);
        }
    }
}

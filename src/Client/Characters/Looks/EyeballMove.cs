using System.Collections;
using Engine.Animation;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Moves a pair of eyes at random intervals, both together.</summary>
public sealed class EyeballMove : Behaviour
{
    private readonly List<ClipPlayer> anims = [];

    /// <summary>The eye movements, of which one is chosen at random. They animate the parent of each eye's renderer.</summary>
    [Stored] public List<AnimationClip> clips { get; set; } = [];

    /// <summary>The shortest time between two movements, in seconds. The longest is <see cref="maxDuration"/>.</summary>
    [Stored] public float minDuration { get; set; } = 3;
    [Stored] public float maxDuration { get; set; } = 4;

    protected override void OnEnable()
    {
        if (clips.Count == 0) return;
        if (anims.Count == 0) AddPlayers();
        StartRoutine(LookAround());
    }

    protected override void OnDisable()
    {
        StopRoutines();
        foreach (var anim in anims) anim.OrNull()?.Stop();
    }

    private void AddPlayers()
    {
        var eyes = new List<Renderer>();
        GetComponentsInChildren(eyes);
        foreach (var eye in eyes)
        {
            var anim = eye.Transform.Parent!.GameObject.AddComponent<ClipPlayer>();
            anim.PlaysOnEnable = false;
            foreach (var clip in clips) anim.AddClip(clip, clip.Name);
            anims.Add(anim);
        }
    }

    private IEnumerator LookAround()
    {
        while (true)
        {
            yield return new WaitSeconds(SharedRandom.Range(minDuration, maxDuration));
            string way = clips[SharedRandom.Range(0, clips.Count)].Name;
            foreach (var anim in anims)
                if (anim) anim.Play(way);
        }
    }
}

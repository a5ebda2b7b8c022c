using Engine.Animation;
using Engine.Audio;
using Engine.Physics;
using Engine.Rendering.Particles;

namespace Addons.Walking;

/// <summary>Lets a figure's steps be heard and seen: it sits beside the animator, whose clips call it whenever a foot comes down.</summary>
public class Footsteps : Behaviour
{
    /// <summary>Ground without a tag.</summary>
    private const string Soil = "";

    /// <summary>What one walks on, by the tags of its objects, in the order of the sound's parameter "Surface". The first is all the rest.</summary>
    private static readonly string[] surfaces = [Soil, "wood", "stone"];

    /// <summary>One for each foot, since a step may still be heard when the next one comes.</summary>
    private Sound? leftStep, rightStep;

    [Stored] public string Sound { get; set; } = "event:/Fx/Character/CharacterFootSteps/boots";
    [Stored] public Transform? LeftFoot { get; set; }
    [Stored] public Transform? RightFoot { get; set; }

    /// <summary>Rises where a foot comes down on soft ground.</summary>
    [Stored] public ParticleSystem? Dust { get; set; }

    /// <summary>How many of its particles a step raises.</summary>
    [Stored] public int Puff { get; set; } = 5;

    [CalledByClips]
    private void Step(string foot)
    {
        bool isLeft = foot == "left";
        if ((isLeft ? LeftFoot : RightFoot).OrNull() is not { } place) return;
        string surface = FindSurface(place.Position);
        Play(ref isLeft ? ref leftStep : ref rightStep, place.Position, surface);

        if (!Dust || surface != Soil) return;
        Dust.Transform.Position = place.Position with { Y = Transform.Position.Y + 0.03f };
        Dust.Emit(Puff);
    }

    private void Play(ref Sound? step, Vector3 place, string surface)
    {
        if (Sounds.Find(Sound) is not { } wanted) return;
        if (step?.Event != wanted) step = Sounds.Create(Sound);
        step.Position = place;
        step.SetParameter("Surface", Math.Max(Array.IndexOf(surfaces, surface), 0));
        step.Start();
    }

    private string FindSurface(Vector3 place) =>
        PhysicsWorld.Raycast(place + new Vector3(0, 0.4f, 0), -Vector3.UnitY, 1, PhysicsWorld.Layers.Of(GameObject.Layer), out var hit)
            ? hit.GameObject.Tag
            : Soil;
}

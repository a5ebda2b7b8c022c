using Engine.Animation;

namespace Crafts.Movement;

/// <summary>An animation of a rig: a function that sets the pose at each time in seconds. Loose bones, such as a tail, are simulated.</summary>
public sealed record Motion(float Length, Action<RigPose, float> Pose)
{
    private const float Rate = 30;

    public bool Repeats { get; init; }

    /// <summary>The forward speed of the root motion, in metres per second; 0 for none.</summary>
    public float Speed { get; init; }

    public ClipEvent[] Events { get; init; } = [];

    public AnimationClip Record(Rig rig, string name)
    {
        int frames = Math.Max((int)MathF.Round(Length * Rate), 1);
        var poses = new RigPose[frames + 1];
        for (int i = 0; i <= frames; i++) Pose(poses[i] = new RigPose(rig), Length * i / frames);
        var turns = SimulateLooseBones(rig, poses);

        var clip = new ClipBuilder(Length, Repeats ? WrapMode.Loop : WrapMode.Once, Rate);
        for (int i = 0; i < rig.Bones.Count; i++)
        {
            var (bone, joint) = (i, rig.Bones[i].Place - (rig.Bones[i].Parent is >= 0 and var parent ? rig.Bones[parent].Place : default));
            clip.Add(new ClipChannel(rig.Bones[i].Name, ChannelKind.Rotation), time => turns[FrameAt(time)][bone].AsVector4());
            if (bone == 0 || Array.Exists(poses, pose => pose.Moves[bone] != default))
                clip.Add(new ClipChannel(rig.Bones[i].Name, ChannelKind.Position), time => (joint + poses[FrameAt(time)].Moves[bone]).AsVector4());
        }

        clip.Add(new ClipChannel(rig.Bones[0].Name, ChannelKind.Scale), time => poses[FrameAt(time)].Scale.AsVector4());
        if (Speed > 0) clip.Travel(time => new Vector3(0, 0, time * Speed));
        foreach (var call in Events) clip.Call(call);
        return clip.ToClip(name);

        int FrameAt(float time) => (int)MathF.Round(time / Length * frames);
    }

    /// <summary>Simulates the loose bones. Returns the rotations of all bones in each frame, relative to their parents.</summary>
    private Quaternion[][] SimulateLooseBones(Rig rig, RigPose[] poses)
    {
        var simulation = new LooseBoneSimulation(rig, Speed);
        // Starts earlier, so that the bones are at rest in the first pose, or the end of a loop matches its start.
        for (int i = 0; i < 45 && !Repeats; i++) simulation.Step(poses[0], 1 / Rate);
        for (int round = 0; round < 3 && Repeats; round++)
            foreach (var pose in poses[..^1]) simulation.Step(pose, 1 / Rate);
        var turns = Array.ConvertAll(poses, pose => simulation.Step(pose, 1 / Rate));
        if (Repeats) turns[^1] = turns[0];
        return turns;
    }
}

using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>Creates animation clips from body poses.</summary>
public static class BodyClip
{
    /// <summary>Samples a function that returns the pose for a time in seconds, and returns a builder with these keyframes.</summary>
    public static ClipBuilder Record(float length, WrapMode wrap, Func<float, BodyPose> pose)
    {
        const float rate = 30;
        int frames = Math.Max((int)MathF.Round(length * rate), 1);
        var poses = new (Vector3 Hips, Quaternion[] Turns)[frames + 1];
        for (int i = 0; i <= frames; i++)
        {
            var at = pose(length * i / frames);
            poses[i] = (Skeleton.Bones[0].Place + at.Hips, at.Solve());
        }

        var clip = new ClipBuilder(length, wrap, rate).Add(new ClipChannel(Skeleton.Root, ChannelKind.Position), time => FrameAt(time).Hips.AsVector4());
        for (int i = 0; i < Skeleton.Bones.Count; i++)
        {
            int bone = i;
            clip.Add(new ClipChannel(Skeleton.Bones[i].Name, ChannelKind.Rotation), time => FrameAt(time).Turns[bone].AsVector4());
        }

        return clip;

        (Vector3 Hips, Quaternion[] Turns) FrameAt(float time) => poses[(int)MathF.Round(time / length * frames)];
    }
}

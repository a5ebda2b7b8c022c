namespace KX.Game;

/// <summary>Attaches riders to their mounts.</summary>
internal static class MountSeating
{
    /// <summary>Whether an entity rides. Scripts store that as a number or a boolean.</summary>
    public static bool IsRiding(IModelOwner rider) => rider.GetField("isRide", false) || rider.GetField("isRide", 0) > 0;

    /// <summary>Attaches a rider's skeleton to the mount, so that <paramref name="riderBone"/> and <paramref name="mountBone"/> coincide.</summary>
    public static void Seat(Transform skeletonRoot, Transform riderBone, Transform mountBone)
    {
        ModelContext.AttachTo(skeletonRoot, mountBone);
        skeletonRoot.Rotation = mountBone.Rotation * Quaternion.Inverse(riderBone.Rotation) * skeletonRoot.Rotation;
        skeletonRoot.Position += mountBone.Position - riderBone.Position;
    }
}

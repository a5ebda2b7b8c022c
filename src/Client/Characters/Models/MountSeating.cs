namespace KX.Game;

/// <summary>Seats riders.</summary>
internal static class MountSeating
{
    /// <summary>Scripts say it as a number or as a yes.</summary>
    public static bool IsRiding(IModelOwner rider) => rider.GetField("isRide", false) || rider.GetField("isRide", 0) > 0;

    /// <summary>Hangs a rider's skeleton on a bone of the mount, turned and moved so that his own bone comes to lie on it.</summary>
    public static void Seat(Transform skeletonRoot, Transform riderBone, Transform mountBone)
    {
        ModelContext.Hang(skeletonRoot, mountBone);
        skeletonRoot.Rotation = mountBone.Rotation * Quaternion.Inverse(riderBone.Rotation) * skeletonRoot.Rotation;
        skeletonRoot.Position += mountBone.Position - riderBone.Position;
    }
}

using KX.Game;
using KX.Utility;

namespace KX.Entites;

// The members for world positions of the entity and its bones. Most return (0, 0, 0) if the entity's transform or the bone is missing.
public partial class DisplayEntity
{
    [Exposed] public Vector3 GetClientPos() => positionAgent.OrNull()?.Position ?? default;

    [Exposed] public void GetClientPosXYZ(out float x, out float y, out float z) => TransformEx.GetPosition(positionAgent, out x, out y, out z);

    [Exposed] public Vector3 GetClientForward() => positionAgent.OrNull()?.Forward ?? default;

    /// <summary>Returns the entity's world position, and its yaw in degrees as w.</summary>
    [Exposed]
    public Vector4 GetCurrentPosition() => positionAgent ? new Vector4(positionAgent.Position, positionAgent.EulerAngles.Y) : default;

    [Exposed]
    public void GetCurrentPositionXYZ(out float x, out float y, out float z, out float w)
    {
        var place = GetCurrentPosition();
        (x, y, z, w) = (place.X, place.Y, place.Z, place.W);
    }

    // ---- Bones -----------------------------------------------------------------------------------------------

    [Exposed] public float[] GetBonePos(string bone) => Floats(GetBone(bone).OrNull()?.Position ?? default);

    /// <summary>Returns the offset in world space from the entity's position to a bone; zero without that bone.</summary>
    [Exposed] public float[] GetBoneOffset(string bone) => Floats(GetBone(bone).OrNull() is { } found ? found.Position - GetClientPos() : default);

    /// <summary>Converts a point in the entity's local space to an offset from its position in world space.</summary>
    [Exposed]
    public float[] GetLocalToWorldOffset(float x, float y, float z) =>
        Floats(positionAgent ? positionAgent.TransformPoint(new Vector3(x, y, z)) - positionAgent.Position : default);

    /// <summary>Returns how high the bone for damage numbers or hit effects is above the entity's position; 0 without the bone.</summary>
    /// <param name="isDamageNumber">True for damage numbers, false for hit effects.</param>
    [Exposed]
    public float GetHitHeight(bool isDamageNumber) =>
        GetBone(isDamageNumber ? SkeletonView.HEAD_NODE_NAME : "HP_head_hit").OrNull() is { } bone ? bone.Position.Y - GetClientPos().Y : 0;

    /// <summary>Returns the bone for hit effects that is nearest to a position; null when there is none.</summary>
    [Exposed]
    public virtual Transform? GetNearestHitPosition(float pos_x, float pos_y, float pos_z) =>
        skeletonView.OrNull()?.GetNearestHitPosition(new Vector3(pos_x, pos_y, pos_z));

    /// <summary>Returns the position of the nearest bone for hit effects; the entity's position when there is none.</summary>
    [Exposed]
    public Vector3 GetNearestHitByPos(float[] pos) => GetNearestHitPosition(pos[0], pos[1], pos[2]).OrNull()?.Position ?? GetClientPos();

    // ---- Position set by a skill -----------------------------------------------------------------------------

    [Exposed] public void SkillSyncPosition(float[] pos) => SkillSyncPosition2(pos[0], pos[1], pos[2], pos.Length > 3 ? pos[3] : 0);

    [Exposed] public virtual void SkillSyncPosition2(float x, float y, float z, float w) => TransformEx.SetPosition(positionAgent, x, y, z);

    private static float[] Floats(Vector3 value) => [value.X, value.Y, value.Z];
}

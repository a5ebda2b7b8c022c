using Engine.Animation;
using KX.Utility;

namespace KX.Entites;

/// <summary>Moves a jumping character up and down to the ground; the hero also forward, if the jump interrupted its navigation.</summary>
internal sealed class Jump(EntityPlayer entity)
{
    /// <summary>A falling character that is less than this above the ground, in metres, ignores roofs and lands on the ground.</summary>
    private const float MinRoofHeight = 0.5f;

    /// <summary>
    /// How much faster than its initial jump speed a character must fall to take the pose of a free fall, in m/s. It is then below the height of its
    /// start.
    /// </summary>
    private const float MinFallSpeed = 2;

    private Vector3 jumpStartNaviSpeed;
    private float jumpSpeed;
    private float jumpGravity;
    private float fallSpeed;
    private bool isFalling;

    public float jumpHeight { get; private set; }

    /// <summary>Whether the jump is in progress. Not read from the animator, so that a change of the model in the air doesn't interrupt it.</summary>
    public bool IsOn { get; private set; }

    public void Start(float startSpeed, float gravity)
    {
        if (entity.isMainPlayer) jumpStartNaviSpeed = InterruptNavigation();
        jumpHeight = entity.GetClientPos().Y;
        entity.ChangeAnimSpeed(1);
        IsOn = entity.animatorView;
        entity.SetJumping(true);
        (jumpSpeed, jumpGravity, fallSpeed, isFalling) = (startSpeed, gravity, startSpeed > 0 ? startSpeed + MinFallSpeed : 0, false);
    }

    public void End()
    {
        IsOn = false;
        entity.SetJumping(false);
        if (isFalling) entity.ShowFreeFall(false);
        isFalling = false;
    }

    /// <summary>Moves the character for one frame.</summary>
    public void Update()
    {
        float time = Time.DeltaTime;
        jumpSpeed -= jumpGravity * time;
        if (jumpStartNaviSpeed != default) Drift(time);
        if (entity.isFly)
        {
            entity.OnJumpEnd();
            return;
        }

        if (!isFalling && jumpSpeed < -fallSpeed) entity.ShowFreeFall(isFalling = true);
        float rise = jumpSpeed * time;
        if (rise <= 0 || !MoveUtil.DoubleDownRayCast(entity, entity.headNode!.Position, out _, rise, up: true)) jumpHeight += rise;
        var place = entity.GetClientPos();
        float ground = FindLanding(place with { Y = jumpHeight }, -rise);
        bool lands = rise <= 0 && ground >= jumpHeight;
        // Uphill, the ground can rise faster than the character.
        jumpHeight = MathF.Max(jumpHeight, ground);
        entity.positionAgent!.Position = place with { Y = jumpHeight };
        if (!lands) return;
        entity.OnJumpEnd();
        if (entity.isMainPlayer) entity.CheckSwim(entity.GetClientPos());
    }

    /// <summary>Returns the height at which the character would land, on the ground or on a roof.</summary>
    /// <param name="fall">How far the character falls in this frame; negative while it rises.</param>
    private float FindLanding(Vector3 place, float fall)
    {
        float ground = entity.GetMapHeight(place.X, place.Y, place.Z);
        if (fall <= 0 || place.Y < ground + MinRoofHeight) return ground;
        // The height map doesn't contain roofs.
        return MoveUtil.DoubleDownRayCast(entity, place with { Y = place.Y + fall }, out var hit, fall) ? MathF.Max(hit.Point.Y, ground) : ground;
    }

    /// <summary>
    /// Stops the hero's navigation; the scripts resume it after the jump. Returns the hero's velocity, or zero without a navigation to resume.
    /// </summary>
    private Vector3 InterruptNavigation()
    {
        if (!entity.CallLua<bool>("needResumeNavi")) return default;
        var speed = entity.positionAgent!.Forward * entity.motorView!.speed;
        entity.CallLua("setNaviResumeFlag", true);
        entity.StopMove();
        return speed;
    }

    private void Drift(float time)
    {
        float length = jumpStartNaviSpeed.Length() * time, distance = length;
        var direction = Vector3.Normalize(jumpStartNaviSpeed);
        if (!MoveUtil.CheckCanMoveTo(entity, length, ref direction, ref distance, entity.GetMoveSkillLayer())) return;
        entity.positionAgent!.Position += direction * distance;
    }
}

using Engine.Physics;
using KX.Game;
using KX.Utility;

namespace KX.Entites;

/// <summary>Lets the hero fall when there is no ground close below, until it lands.</summary>
internal sealed class FreeFall(EntityMainPlayer hero)
{
    /// <summary>How far the ground may be below the feet without a fall, in metres, if the caller sets no other depth.</summary>
    private const float FREE_FALL_CHECK_LENGTH = 2.5f;

    private const float FREE_FALL_GRAVITY = 9.8f;
    private const float FREE_FALL_MAX_SPEED = 16;

    private float freeFallSpeed;

    /// <summary>Starts a fall if there is no ground below a position, unless the hero flies, swims or jumps.</summary>
    /// <param name="checkLength">How far below the position to search for ground, in metres; negative for the default.</param>
    public void Check(Vector3 place, float checkLength)
    {
        if (hero.isFreeFall || hero.forbidFreeFall || hero.isFly || hero.isSwimming || hero.IsJumping()) return;
        float depth = hero.checkHeightOffset + (checkLength < 0 ? FREE_FALL_CHECK_LENGTH : checkLength);
        if (MoveUtil.DoubleDownRayCast(hero, place + new Vector3(0, hero.checkHeightOffset, 0), out _, depth)) return;
        freeFallSpeed = 0;
        hero.SetFreeFall(true);
    }

    public void Update()
    {
        freeFallSpeed = MathF.Min(FREE_FALL_MAX_SPEED, freeFallSpeed + (FREE_FALL_GRAVITY * Time.DeltaTime));
        var agent = hero.positionAgent!;
        var place = agent.Position;
        float height = place.Y - (freeFallSpeed * Time.DeltaTime);
        float ground = hero.GetMapHeight(place.X, height, place.Z);
        // The hero may land on an object that the height map doesn't contain.
        var body = agent.GetComponent<CharacterController>()!;
        body.Move(new Vector3(0, MathF.Max(ground, height) - place.Y, 0));
        if (ground <= height && !body.IsGrounded) return;

        hero.SetFreeFall(false);
        hero.CheckSwim(agent.Position);
    }
}

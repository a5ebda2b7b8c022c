/*
 * Provides the name plates of NPCs and creatures. An NPC plate starts at its own scale in Init,
 * then takes the main player's from TopLogoDepthSort.
 */
using KX.Entites;

namespace KX.Manager;

/// <summary>The name plate of an NPC.</summary>
[Exposed]
public class NpcTopLogo : TopLogo
{
    [Exposed][Runtime] public EntityMonster? entityMonster;

    [Exposed] public Vector3 modelCameraOne = new(10.6f);
    [Exposed] public Vector3 modelCameraTwo = new(16.5f);

    [Exposed] public override Entity? entity { get => entityMonster; set => entityMonster = value as EntityMonster; }

    [Exposed]
    public override bool Init(Entity? entity, bool topMost)
    {
        bool isNew = base.Init(entity, topMost);
        // Runs whatever base.Init returns, so a repeated Init also resets the scale, to 10.6 per
        // axis by default.
        Transform.LocalScale = modelCameraOne;
        return isNew;
    }

    /// <summary>Sets the scale to <see cref="TopLogoDepthSort.mainPlayerLocal"/>, unless that is 0.</summary>
    public override void SetLocalScale()
    {
        // Copying a zero scale would shrink the plate to nothing, so the scale from Init stays
        // until one is stored.
        if (TopLogoDepthSort.instance.mainPlayerLocal is var scale && scale != default) Transform.LocalScale = scale;
    }

    protected override void OnVisible() => SetLocalScale();
}

/// <summary>The name plate of a creature.</summary>
[Exposed]
public class MonsterTopLogo : TopLogo
{
    [Exposed] public Vector3 modelCameraOne = new(10.6f);
    [Exposed] public Vector3 modelCameraTwo = new(16.5f);
    [Exposed] public float entityHeight;
}

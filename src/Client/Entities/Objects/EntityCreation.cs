using Engine.Physics;
using Scripting;

namespace KX.Entites;

/// <summary>An object that a skill creates in the world, to play effects there.</summary>
[Exposed]
public class EntityCreation : MovableEntity
{
    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        serverPos = StandWhereTold();
        CreateEffectView();
        CallLua("doSkillEffect");
    }
}

/// <summary>An object that a skill creates in the world, with a model that can be hit.</summary>
[Exposed]
public class EntityCreationColl : CombatEntity
{
    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        serverPos = StandWhereTold();
        CreateModelView();
        ChangeModel(proxy);
        CreateEffectView();
    }
}

/// <summary>A flag that falls to the ground if it is created in the air.</summary>
[Exposed]
public class EntityFlag : MovableEntity
{
    private float fallSpeed;

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        CreateModelView();
        ChangeModel(proxy);
        StandWhereTold();
    }

    protected override void OnSkeletonLoaded()
    {
        base.OnSkeletonLoaded();
        CheckFall();
    }

    public void CheckFall()
    {
        var place = GetClientPos();
        CheckFreeFall(place.X, place.Y, place.Z, -1);
    }

    public override void CheckFreeFall(float x, float y, float z, float checkLength) => (isFreeFall, fallSpeed) = (y > GetMapHeight(x, y, z), 0);

    public override void UpdateFreeFall()
    {
        fallSpeed -= PhysicsWorld.Gravity.Y * Time.DeltaTime;
        var place = positionAgent!.Position;
        float ground = GetMapHeight(place.X, place.Y, place.Z);
        place.Y = MathF.Max(ground, place.Y - (fallSpeed * Time.DeltaTime));
        positionAgent.Position = place;
        isFreeFall = place.Y > ground;
    }

    protected override void OnFrame()
    {
        if (isFreeFall) UpdateFreeFall();
    }
}

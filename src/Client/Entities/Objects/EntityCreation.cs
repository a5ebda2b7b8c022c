using Scripting;

namespace KX.Entites;

/// <summary>What a skill leaves in the world: its effects play there.</summary>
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

/// <summary>The same with a figure that can be hit.</summary>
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

/// <summary>A flag that somebody has planted.</summary>
[Exposed]
public class EntityFlag : MovableEntity
{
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

    protected override void OnFrame()
    {
        if (isFreeFall) UpdateFreeFall();
    }
}

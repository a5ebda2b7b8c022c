using Engine.Animation;
using Framework;
using Scripting;

namespace KX.Entites;

/// <summary>An entity that shows one prefab, which loads in the background.</summary>
[Exposed]
public abstract class EntityWithTemplate : Entity
{
    /// <summary>The request for the prefab; null if the entity was inactive when it was created, since it then never loads one.</summary>
    private protected BaseRequest? Shown { get; private set; }

    /// <summary>The path of the prefab when the entity's Lua table has none.</summary>
    protected virtual string UsualPath => "";

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        StandWhereTold();
        if (GameObject.ActiveInHierarchy) Shown = ResourceManager.InstantiateAsync(GetField("modelPath", UsualPath), positionAgent, false, -1);
    }

    [Exposed]
    public override void OnDestroyEntity()
    {
        ResourceManager.DestroyInstance(Shown);
        Shown = null;
        base.OnDestroyEntity();
    }
}

/// <summary>A door, a chest, or another object that opens.</summary>
[Exposed]
public class EntityDoor : EntityWithTemplate
{
    /// <summary>Plays the opening animation, as soon as the prefab is loaded.</summary>
    [Exposed]
    public void PlayAnimation()
    {
        if (Shown is null) Open();
        else Shown.AddAction(Open);
    }

    private void Open() => GetComponentInChildren<ClipPlayer>(includeInactive: true).OrNull()?.Play();
}

/// <summary>A gate that floats in the air. Scripts define its usual prefab.</summary>
[Exposed]
public class EntityAirDoor : EntityWithTemplate
{
    protected override string UsualPath => CallLua<string>("defaultAirDoorPath") ?? "";

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        positionAgent!.LocalScale = GetField("scale", Vector3.One);
    }
}

/// <summary>A signpost. Scripts define its usual prefab.</summary>
[Exposed]
public class EntityGuidePost : EntityWithTemplate
{
    protected override string UsualPath => CallLua<string>("defaultGuidePostPath") ?? "";
}

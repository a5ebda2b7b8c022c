using Engine.Animation;
using Framework;
using Scripting;

namespace KX.Entites;

/// <summary>Something that stands in the world and shows one template, which loads in the background.</summary>
[Exposed]
public abstract class EntityWithTemplate : Entity
{
    /// <summary>Null for one that shows nothing.</summary>
    private protected BaseRequest? Shown { get; private set; }

    /// <summary>What it shows when its table doesn't say it.</summary>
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

/// <summary>A door, a chest, or whatever else opens.</summary>
[Exposed]
public class EntityDoor : EntityWithTemplate
{
    /// <summary>Opens it, as soon as it is there.</summary>
    [Exposed]
    public void PlayAnimation()
    {
        if (Shown is null) Open();
        else Shown.AddAction(Open);
    }

    private void Open() => GetComponentInChildren<ClipPlayer>(includeInactive: true).OrNull()?.Play();
}

/// <summary>A way through that hangs in the air.</summary>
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

/// <summary>Shows the way.</summary>
[Exposed]
public class EntityGuidePost : EntityWithTemplate
{
    protected override string UsualPath => CallLua<string>("defaultGuidePostPath") ?? "";
}

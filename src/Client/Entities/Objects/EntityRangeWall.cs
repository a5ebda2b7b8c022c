using KX.Game;
using Scripting;

namespace KX.Entites;

/// <summary>A rectangle with an invisible trigger on each side, to detect when the hero crosses it.</summary>
[Exposed]
public class EntityRangeWall : Entity
{
    private const float Thickness = 0.5f;

    /// <summary>The wall on the entity's front side. The prefab sets all four walls.</summary>
    public Transform? frontWall;
    public Transform? backWall;
    public Transform? leftWall;
    public Transform? rightWall;

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        var (place, size) = (GetField("position", Vector4.Zero), GetField("size", Vector3.Zero));
        Put(rightWall, new Vector3(size.X / 2, 0, 0), size with { X = Thickness });
        Put(leftWall, new Vector3(-size.X / 2, 0, 0), size with { X = Thickness });
        Put(frontWall, new Vector3(0, 0, size.Z / 2), size with { Z = Thickness });
        Put(backWall, new Vector3(0, 0, -size.Z / 2), size with { Z = Thickness });
        SetAgentPosition(place.X, place.Y + (size.Y / 2), place.Z, place.W);
    }

    /// <summary>Adds a trigger to each wall, deeper than the wall, so that fast entities don't skip it. Returns null.</summary>
    [Exposed]
    public override TriggerView? CreateTriggerView(int triggerType)
    {
        const float depth = 4;
        foreach (var wall in (ReadOnlySpan<Transform?>)[frontWall, backWall]) CreateTriggerObj(wall, triggerType)?.CreateBoxTrigger(new Vector3(1, 1, depth), default);
        foreach (var wall in (ReadOnlySpan<Transform?>)[leftWall, rightWall]) CreateTriggerObj(wall, triggerType)?.CreateBoxTrigger(new Vector3(depth, 1, 1), default);
        return null;
    }

    private static void Put(Transform? wall, Vector3 place, Vector3 size)
    {
        if (wall) (wall.LocalPosition, wall.LocalScale) = (place, size);
    }
}

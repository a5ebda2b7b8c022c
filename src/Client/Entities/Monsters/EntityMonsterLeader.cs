using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using Scripting;

namespace KX.Entites;

/// <summary>The invisible leader of a group. Developers can show a marker for it.</summary>
[Exposed]
public class EntityMonsterLeader : MovableEntity
{
    private const string clientDebug = "clientDebug";

    private GameObject? marker;

    public override string[] messages => [clientDebug];

    public override void OnMessage(IMessage message) => ShowMarker();

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        StandWhereTold();
        ShowMarker();
    }

    /// <summary>
    /// Shows the marker if the setting "clientDebug" is on, otherwise hides it. It is a ball at the leader's position, and a smaller one in front.
    /// </summary>
    private void ShowMarker()
    {
        bool isWanted = GameSettings.OfClient?.Get(clientDebug, false) == true;
        if (isWanted && !marker)
        {
            marker = new GameObject($"{id}");
            marker.Transform.SetParent(positionAgent, keepWorldPlacement: false);
            AddBall(default, 1);
            AddBall(Vector3.UnitZ, 0.6f);
        }

        marker.OrNull()?.SetActive(isWanted);
    }

    private void AddBall(Vector3 place, float size)
    {
        var ball = new GameObject("Ball");
        ball.Transform.SetParent(marker!.Transform, keepWorldPlacement: false);
        (ball.Transform.LocalPosition, ball.Transform.LocalScale) = (place, new Vector3(size));
        var renderer = ball.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial) = (BuiltInMeshes.Sphere, BuiltInMaterials.Lit);
    }
}

using System.Globalization;
using Engine.Physics;
using Engine.Rendering;
using KX.Const;
using KX.Core;
using KX.Game;
using Scripting;

namespace KX.Entites;

/// <summary>Handles a tap on the world: finds the entity or ground below it by a raycast, and selects the entity or moves the hero there.</summary>
internal sealed class WorldTap(EntityMainPlayer hero)
{
    private const string SignTag = "OfflineBoothUI";
    private const int EntityLayers = (1 << LayerDefine.LAYER_BOSS) | (1 << LayerDefine.LAYER_MAIN_PLAYER) | (1 << LayerDefine.LAYER_PLAYER)
        | (1 << LayerDefine.LAYER_NPC) | (1 << LayerDefine.LAYER_DROP_ITEM);
    private const int GroundLayers = (1 << LayerDefine.LAYER_WATER) | (1 << LayerDefine.LAYER_GROUND);

    private readonly CastHit[] hitInfos = new CastHit[50];

    public void Handle(Camera camera, Vector2 pos)
    {
        var ray = camera.ScreenPointToRay(new Vector3(pos, 0));
        if (PhysicsWorld.Raycast(ray, float.PositiveInfinity, 1 << LayerDefine.LAYER_UI_TOPLOGO, out var hit) && hit.GameObject.Tag == SignTag)
        {
            hero.CallLua("clickTopLogo", hit.GameObject);
            return;
        }

        // Dropped items have only triggers, since they don't block movement.
        if (!PhysicsWorld.Raycast(ray, float.PositiveInfinity, GroundLayers | EntityLayers, out hit, withTriggers: true)) return;
        if ((EntityLayers & (1 << hit.GameObject.Layer)) != 0)
        {
            if (SelectEntity(ray, hit.Distance + 1) || !PhysicsWorld.Raycast(ray, float.PositiveInfinity, GroundLayers, out hit, withTriggers: true)) return;
        }

        if (GameSettings.OfPlayer?.Get("playerMoveByClick", true) != false) MoveHero(ray, hit.Point);
    }

    /// <summary>
    /// Notifies the scripts of the entities on a ray. Returns false if they let the tap pass through to the ground, for example through the hero itself.
    /// </summary>
    private bool SelectEntity(in Ray ray, float reach)
    {
        int count = PhysicsWorld.RaycastAll(ray, reach, EntityLayers, hitInfos, withTriggers: true);
        var ids = new List<string>();
        foreach (var hit in hitInfos.AsSpan(0, count))
        {
            // An entity may have two colliders, a capsule and a box.
            if (hit.GameObject.GetComponent<TriggerView>()?.entityId.ToString(CultureInfo.InvariantCulture) is { } id && !ids.Contains(id)) ids.Add(id);
        }

        return ids.Count switch
        {
            0 => true,
            1 => hero.CallLua<object>("clickLockTarget", ids[0]) is not false,
            _ => hero.CallLua<object>("clickMutiple", LuaValue.From(ids)) is not false,
        };
    }

    private void MoveHero(in Ray ray, Vector3 point)
    {
        float height = hero.GetMapHeight(point.X, point.Y, point.Z);
        // Where the terrain is higher than the point that was hit, the tapped position is nearer to the camera.
        for (int i = 0; i < 100 && point.Y < height; i++)
        {
            point -= ray.Direction * 0.25f;
            height = hero.GetMapHeight(point.X, point.Y, point.Z);
        }

        hero.playerMotorView!.HandleClickMove(point);
        hero.CallLua("clickMove", point.X, height, point.Z);
    }
}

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

    /// <summary>Entities that are at most this far behind the first one on the ray, in metres, count as tapped together with it.</summary>
    private const float GroupDepth = 1;

    private readonly CastHit[] hitInfos = new CastHit[50];

    public void Handle(Camera camera, Vector2 pos)
    {
        var ray = camera.ScreenPointToRay(new Vector3(pos, 0));
        if (PhysicsWorld.Raycast(ray, float.PositiveInfinity, 1 << LayerDefine.LAYER_UI_TOPLOGO, out var hit) && hit.GameObject.Tag == SignTag)
        {
            hero.CallLua("clickTopLogo", hit.GameObject);
            return;
        }

        bool hitsGround = PhysicsWorld.Raycast(ray, float.PositiveInfinity, GroundLayers, out hit, withTriggers: true);
        if (SelectEntity(ray, hitsGround ? hit.Distance : float.PositiveInfinity) || !hitsGround) return;
        if (GameSettings.OfPlayer?.Get("playerMoveByClick", true) != false) MoveHero(ray, hit.Point);
    }

    /// <summary>
    /// Notifies the scripts of the first entity on a ray, and of others close behind it. If they let the tap pass through, as through the hero's own back,
    /// goes on with the next. Returns false if there is none.
    /// </summary>
    /// <param name="distance">How far the entities may be away, in metres.</param>
    private bool SelectEntity(in Ray ray, float distance)
    {
        // Dropped items have only triggers, since they don't block movement.
        int count = PhysicsWorld.RaycastAll(ray, distance + GroupDepth, EntityLayers, hitInfos, withTriggers: true);
        for (int i = 0; i < count && hitInfos[i].Distance <= distance;)
        {
            var ids = new List<string>();
            float end = hitInfos[i].Distance + GroupDepth;
            for (; i < count && hitInfos[i].Distance <= end; i++)
            {
                // An entity may have two colliders, a capsule and a box.
                if (hitInfos[i].GameObject.GetComponent<TriggerView>()?.entityId.ToString(CultureInfo.InvariantCulture) is { } id && !ids.Contains(id)) ids.Add(id);
            }

            var answer = ids.Count switch
            {
                0 => null,
                1 => hero.CallLua<object>("clickLockTarget", ids[0]),
                _ => hero.CallLua<object>("clickMutiple", LuaValue.From(ids)),
            };
            if (answer is not false) return true;
        }

        return false;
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

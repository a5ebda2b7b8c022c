using Engine.Physics;

namespace KX.Const;

/// <summary>The layers of game objects, and the layer masks for movement.</summary>
public static class LayerDefine
{
    public const int LAYER_DEFAULT = 0;
    public const int LAYER_TRANSPARENT_FX = 1;
    public const int LAYER_IGNORE_RAYCAST = 2;
    public const int LAYER_WATER = 4;
    public const int LAYER_UI = 5;
    public const int LAYER_UI_TOPLOGO = 8;
    public const int LAYER_UI_3D_MODEL = 9;
    public const int LAYER_GROUND = 10;
    public const int LAYER_CAMERA_COLLIDER = 11;
    public const int LAYER_OCCLUDER = 12;
    public const int LAYER_SKYBOX = 13;
    public const int LAYER_AIR_WALL = 16;
    public const int LAYER_BOSS = 18;
    public const int LAYER_MAINPLAYERTRIGGER = 19;
    public const int LAYER_MAIN_PLAYER = 20;
    public const int LAYER_PLAYER = 21;
    public const int LAYER_NPC = 22;
    public const int LAYER_TRIGGER = 23;
    public const int LAYER_DROP_ITEM = 24;
    public const int LAYER_MOWING = 25;
    public const int LAYER_CUTSCENE = 26;
    public const int LYAER_STATIC_NOT_PASS_WALL = 29;
    public const int LAYER_DYNAMIC_WALL = 30;
    public const int LAYER_MAINPLAYER_EFFECT = 31;

    /// <summary>The ground: layers on which entities can stand.</summary>
    public const int MapHeightColliderLayers = (1 << LAYER_DEFAULT) | (1 << LAYER_WATER) | (1 << LAYER_GROUND) | (1 << LAYER_AIR_WALL);

    /// <summary>Layers that block a step, on foot and in flight.</summary>
    public const int MoveColliderLayers = MapHeightColliderLayers | DynamicColliderLayers | (1 << LAYER_DYNAMIC_WALL);

    /// <summary>Layers that block root motion, skills that move or teleport their caster, and jumps that interrupt a navigation.</summary>
    public const int MoveSkillCheckLayers = MoveColliderLayers | (1 << LYAER_STATIC_NOT_PASS_WALL);

    public const int DynamicColliderLayers = 1 << LAYER_BOSS;

    /// <summary>Layers of walls that block every skill that moves its caster, even a teleport when a path leads around the wall.</summary>
    public const int NotMoveWallLayers = (1 << LYAER_STATIC_NOT_PASS_WALL) | (1 << LAYER_DYNAMIC_WALL);

    /// <summary>
    /// Disables collisions between characters, except with bosses, so that a crowd can't block a player. Objects that only hide characters, such as
    /// roofs, don't collide with them either.
    /// </summary>
    internal static void SetCollisions()
    {
        ReadOnlySpan<int> passing = [LAYER_OCCLUDER, LAYER_MAIN_PLAYER, LAYER_PLAYER, LAYER_NPC, LAYER_MAINPLAYER_EFFECT];
        foreach (int layer in passing)
            foreach (int other in passing) PhysicsWorld.Layers[layer, other] = false;

        // The ragdoll of a defeated entity as well: a collision with the entity's own collider would throw it away.
        foreach (int other in (ReadOnlySpan<int>)[LAYER_PLAYER, LAYER_NPC]) PhysicsWorld.Layers[LAYER_DROP_ITEM, other] = false;
    }
}

using Engine.Physics;

namespace KX.Const;

/// <summary>The layers that objects of the game lie on, and the sets of them that stop movement.</summary>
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

    /// <summary>What one can stand on.</summary>
    public const int MapHeightColliderLayers = (1 << LAYER_DEFAULT) | (1 << LAYER_WATER) | (1 << LAYER_GROUND) | (1 << LAYER_AIR_WALL);

    /// <summary>What stops a step.</summary>
    public const int MoveColliderLayers = MapHeightColliderLayers | DynamicColliderLayers | (1 << LAYER_DYNAMIC_WALL);

    /// <summary>What stops a skill that moves its user.</summary>
    public const int MoveSkillCheckLayers = MoveColliderLayers | (1 << LYAER_STATIC_NOT_PASS_WALL);

    public const int DynamicColliderLayers = 1 << LAYER_BOSS;

    /// <summary>What nothing passes, not even a jump from place to place.</summary>
    public const int NotMoveWallLayers = (1 << LYAER_STATIC_NOT_PASS_WALL) | (1 << LAYER_DYNAMIC_WALL);

    /// <summary>Says whose bodies stop one another: figures pass through each other and below roofs, and no crowd holds anybody up.</summary>
    internal static void SetWhoMeets()
    {
        ReadOnlySpan<int> passing = [LAYER_OCCLUDER, LAYER_MAIN_PLAYER, LAYER_PLAYER, LAYER_NPC, LAYER_MAINPLAYER_EFFECT];
        foreach (int one in passing)
            foreach (int other in passing) PhysicsWorld.Layers[one, other] = false;

        // What is left of those who fall, too, or it would burst out of the place where they stood.
        foreach (int other in (ReadOnlySpan<int>)[LAYER_PLAYER, LAYER_NPC]) PhysicsWorld.Layers[LAYER_DROP_ITEM, other] = false;
    }
}

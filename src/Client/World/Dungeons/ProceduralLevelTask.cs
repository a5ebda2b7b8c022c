using System.Collections;
using Framework;
using Scripting;

namespace KX.Manager;

/// <summary>Loads the base scene of a dungeon, and builds the dungeon in it.</summary>
public class ProceduralLevelTask : SceneTask
{
    /// <summary>The fraction of the total progress that the base scene makes up.</summary>
    internal const float SceneShare = 0.7f;

    private LuaTable table = null!;
    private DungeonLoader? dungeonLoader;

    public override float progress => isDone ? 1 : (SceneShare * base.progress) + ((1 - SceneShare) * (dungeonLoader.OrNull()?.progress ?? 0));

    public static ProceduralLevelTask Create(string path, int mode, LuaTable table) => new() { path = path, mode = mode, table = table };

    public override IEnumerator OnLoadSceneAsync()
    {
        // Another level may have replaced this one in the same frame.
        if (scene is not { IsLoaded: true }) yield break;
        dungeonLoader = DungeonLoader.Begin(scene, table);
        if (!dungeonLoader)
        {
            SetError("the level has no object called DungeonLoader");
            yield break;
        }

        // The loader is destroyed with its scene, which ends the task as well.
        while (dungeonLoader && !dungeonLoader.isDone)
        {
            if (IsUrgent) dungeonLoader.Finish();
            else yield return null;
        }

        if (dungeonLoader && dungeonLoader.error.Length > 0) SetError(dungeonLoader.error);
    }
}

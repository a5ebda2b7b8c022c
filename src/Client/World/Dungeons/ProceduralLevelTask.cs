using System.Collections;
using Framework;
using Scripting;

namespace KX.Manager;

/// <summary>Loads the shell of a dungeon, and has the dungeon built in it.</summary>
public class ProceduralLevelTask : SceneTask
{
    /// <summary>The part of the whole that the shell makes up.</summary>
    internal const float SceneShare = 0.7f;

    private LuaTable table = null!;
    private DungeonLoader? dungeonLoader;

    public override float progress => isDone ? 1 : (SceneShare * base.progress) + ((1 - SceneShare) * (dungeonLoader.OrNull()?.progress ?? 0));

    public static ProceduralLevelTask Create(string path, int mode, LuaTable table) => new() { path = path, mode = mode, table = table };

    public override IEnumerator OnLoadSceneAsync()
    {
        dungeonLoader = DungeonLoader.Begin(table);
        if (!dungeonLoader)
        {
            SetError("the level has no object called DungeonLoader");
            yield break;
        }

        // The loader goes with its scene, and nobody waits for it any more then.
        while (dungeonLoader && !dungeonLoader.isDone)
        {
            if (IsUrgent) dungeonLoader.Finish();
            else yield return null;
        }

        if (dungeonLoader && dungeonLoader.error.Length > 0) SetError(dungeonLoader.error);
    }
}

using Scripting;

namespace KX.Manager;

/// <summary>Loads the shell of a dungeon out of a bundle that the scripts have asked for, and has the dungeon built in it.</summary>
[Exposed]
public class ProceduralLevelRequest(BundleRequest? bundleRequest, string levelName, LuaTable table, bool additive) : LevelRequest(bundleRequest, levelName, additive)
{
    private DungeonLoader? dungeonLoader;

    public ProceduralLevelRequest(LuaTable table) : this(null, "", table, additive: false)
    {
    }

    public override bool isDone => state == RequestState.Error || (dungeonLoader && dungeonLoader.isDone);

    public override float progress =>
        (ProceduralLevelTask.SceneShare * base.progress) + ((1 - ProceduralLevelTask.SceneShare) * (dungeonLoader.OrNull()?.progress ?? 0));

    public static ProceduralLevelRequest ProceduralCreateEmptyRequest(Engine.Loop.Operation<Scene> asyncOperation, LuaTable table) =>
        Follow(new ProceduralLevelRequest(table), asyncOperation);

    public override void UpdateProcessAsset()
    {
        base.UpdateProcessAsset();
        if (state != RequestState.Success) return;
        dungeonLoader = DungeonLoader.Begin(table);
        if (!dungeonLoader) Fail("The level has no object called DungeonLoader.");
    }
}

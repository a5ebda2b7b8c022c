using Framework;
using Scripting;

namespace KX.Manager;

/// <summary>Loads the base scene of a dungeon, and builds the dungeon in it.</summary>
[Exposed]
public class ProceduralLevelRequest(BundleRequest? bundleRequest, string levelName, LuaTable table, bool additive) : LevelRequest(bundleRequest, levelName, additive)
{
    public ProceduralLevelRequest(LuaTable table) : this(null, "", table, additive: false)
    {
    }

    public static ProceduralLevelRequest ProceduralCreateEmptyRequest(Operation<Scene> asyncOperation, LuaTable table) =>
        Follow(new ProceduralLevelRequest(table), asyncOperation);

    protected override SceneTask CreateTask() => ProceduralLevelTask.Create(_assetName, 0, table);
}

using DynamicScene;
using KX.Core;

namespace KX.Manager;

public sealed partial class Streamer
{
    /// <summary>
    /// How far from the player's cell other cells are loaded, in cells along x and z. With <see cref="UseDistance"/>, a sub-scene must also be
    /// within its <see cref="SceneData.LoadDistance"/>.
    /// </summary>
    public Vector3 loadingRange = new(3);

    /// <summary>How far from the player's cell loaded cells are kept, in cells on each axis. Ignored with <see cref="UseDistance"/>.</summary>
    public Vector3 deloadingRange = new(3);

    /// <summary>The maximum number of cells that are being loaded at the same time. Ignored with <see cref="UseDistance"/>.</summary>
    public int maxParalleSceneLoading = 1;

    private readonly List<SceneData> loadedScenes = [];
    private readonly List<SceneData> scenesToLoad = [];

    /// <summary>The index of the player's grid cell on the x axis. The y and z axes have fields of their own.</summary>
    private int xPos = int.MinValue;
    private int yPos = int.MinValue;
    private int zPos = int.MinValue;

    private void FollowCell(Vector3 place)
    {
        if (!sceneCollection) return;
        int x = CellOf(place.X, sceneCollection.xSize);
        int y = CellOf(place.Y, sceneCollection.ySize);
        int z = CellOf(place.Z, sceneCollection.zSize);
        if (x == xPos && y == yPos && z == zPos) return;
        (xPos, yPos, zPos) = (x, y, z);
        lastCheck = double.MinValue;
        if (UseDistance) scenesInRange.RemoveWhere(static scene => scene.sceneType == GridScene && !scene.loaded);
        MarkCellsInRange();
        if (!UseDistance) UnloadFarCells();
    }

    /// <summary>Returns the index of the grid cell for a coordinate on one axis; 0 if the level isn't split along this axis (size 0).</summary>
    private static int CellOf(float place, int size) => size == 0 ? 0 : (int)MathF.Floor(place / size);

    private void MarkCellsInRange()
    {
        // The player's own cell is loaded first.
        Mark(xPos, zPos);
        var (rangeX, rangeZ) = ((int)loadingRange.X, (int)loadingRange.Z);
        for (int x = xPos - rangeX; x <= xPos + rangeX; x++)
            for (int z = zPos - rangeZ; z <= zPos + rangeZ; z++) Mark(x, z);
    }

    private void Mark(int x, int z)
    {
        if (!scenesArray.TryGetValue(StreamerUtility.GetPosID(x, yPos, z), out var scene) || scene.loaded) return;
        if (UseDistance)
        {
            if (scene.sceneType == GridScene) scenesInRange.Add(scene);
            return;
        }

        scene.loaded = true;
        scenesToLoad.Add(scene);
        loadedScenes.Add(scene);
    }

    private void LoadWaiting()
    {
        if (Time.RealTime - lastCheck < positionCheckTime) return;
        while (scenesToLoad.Count > 0 && currentlySceneLoading < maxParalleSceneLoading)
        {
            // A sub-scene that is still being downloaded doesn't hold up those behind it.
            int next = scenesToLoad.FindIndex(static scene => Facade.GetManager<ResourcesManager>().HasLevel(NameOf(scene)));
            if (next < 0)
            {
                lastCheck = Time.RealTime;
                return;
            }

            var scene = scenesToLoad[next];
            scenesToLoad.RemoveAt(next);
            Load(scene);
        }
    }

    private void UnloadFarCells()
    {
        for (int i = loadedScenes.Count - 1; i >= 0; i--)
        {
            var scene = loadedScenes[i];
            if (!IsOutOfRange(scene)) continue;
            loadedScenes.RemoveAt(i);
            if (scenesToLoad.Remove(scene)) scene.loaded = false;
            else Unload(scene);
        }
    }

    private bool IsOutOfRange(SceneData scene) =>
        Math.Abs(scene.posX + scene.xDeloadLimit - xPos) > (int)deloadingRange.X
        || Math.Abs(scene.posY + scene.yDeloadLimit - yPos) > (int)deloadingRange.Y
        || Math.Abs(scene.posZ + scene.zDeloadLimit - zPos) > (int)deloadingRange.Z;
}

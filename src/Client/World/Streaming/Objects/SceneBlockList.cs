namespace DynamicScene;

/// <summary>Stores scene objects by grid cell, so that only those around a position have to be checked.</summary>
/// <remarks>Objects beyond the edge of the map belong to the nearest cell.</remarks>
public sealed class SceneBlockList
{
    private readonly SceneObjectsMap data;
    private readonly Point2 last;
    private readonly List<SceneObject>?[] blocks;

    public SceneBlockList(SceneObjectsMap data)
    {
        this.data = data;
        if (data.cellSize.X < 1 || data.cellSize.Y < 1) throw new ArgumentException($"The grid cells of {data.Name} must have a size of at least 1 metre.");
        last = new Point2(Math.Max(1, data.mapSize.X / data.cellSize.X) - 1, Math.Max(1, data.mapSize.Y / data.cellSize.Y) - 1);
        blocks = new List<SceneObject>?[(last.X + 1) * (last.Y + 1)];
    }

    public void Add(SceneObject thing) => (blocks[IndexOf(thing.TargetInfo.boundsCenter)] ??= []).Add(thing);

    public void Remove(SceneObject thing) => blocks[IndexOf(thing.TargetInfo.boundsCenter)]?.Remove(thing);

    /// <summary>Calls a method for each object in the cell of a position and in the cells around it.</summary>
    public void Trigger(Vector3 place, Action<SceneObject> handle)
    {
        var (column, row) = CellOf(place);
        for (int x = Clamp(column - 1, last.X); x <= Clamp(column + 1, last.X); x++)
        {
            for (int z = Clamp(row - 1, last.Y); z <= Clamp(row + 1, last.Y); z++)
            {
                if (blocks[Index(x, z)] is not { } things) continue;
                for (int i = 0; i < things.Count; i++) handle(things[i]);
            }
        }
    }

    /// <summary>Returns the object with an id in the cell of a position, or null.</summary>
    public SceneObject? FindSceneObj(int id, Vector3 place)
    {
        if (blocks[IndexOf(place)] is not { } things) return null;
        foreach (var thing in things)
            if (thing.TargetInfo.objectId == id) return thing;
        return null;
    }

    private int IndexOf(Vector3 place)
    {
        var (column, row) = CellOf(place);
        return Index(Clamp(column, last.X), Clamp(row, last.Y));
    }

    private int Index(int column, int row) => row + (column * (last.Y + 1));

    private (int Column, int Row) CellOf(Vector3 place) =>
        ((int)MathF.Floor((place.X - data.mapOffset.X) / data.cellSize.X), (int)MathF.Floor((place.Z - data.mapOffset.Y) / data.cellSize.Y));

    private static int Clamp(int value, int last) => Math.Clamp(value, 0, last);
}

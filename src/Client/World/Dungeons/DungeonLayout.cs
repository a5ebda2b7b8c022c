namespace KX.Manager;

/// <summary>The positions of the rooms and corridors of a dungeon.</summary>
/// <param name="cellColor">The grid by row and column: -1 for an empty cell, the index of a room, or the number of rooms for a corridor.</param>
/// <param name="cellList">The cells that each room covers, by the index of the room.</param>
/// <param name="tileNames">The tile name of each corridor cell: "N3", "S3", "W3", "E3" for its open sides, in this order. Empty elsewhere.</param>
public sealed record DungeonLayout(int[,] cellColor, IReadOnlyList<GenDungeon.Cell> cellList, string[,] tileNames)
{
    public bool IsFixedRoom(int color) => color < cellList.Count;
}

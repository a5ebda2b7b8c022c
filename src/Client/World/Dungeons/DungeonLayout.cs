namespace KX.Manager;

/// <summary>Where the rooms and corridors of a dungeon lie.</summary>
/// <param name="cellColor">The grid by row and column: -1 for nothing, the number of a room, or the number of rooms for a corridor.</param>
/// <param name="cellList">Where each room has come to lie.</param>
/// <param name="tileNames">What each cell of a corridor is called after its open sides, "N3E3"; an empty text elsewhere.</param>
public sealed record DungeonLayout(int[,] cellColor, IReadOnlyList<GenDungeon.Cell> cellList, string[,] tileNames)
{
    public bool IsFixedRoom(int color) => color < cellList.Count;
}

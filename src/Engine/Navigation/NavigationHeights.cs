using Engine.Assets;

namespace Engine.Navigation;

/// <summary>A grid with the ground heights of connected areas of the navigation mesh.</summary>
/// <remarks>Areas are flat polygons that may span hills, so the height of a position on them is looked up here.</remarks>
internal sealed class NavigationHeights
{
    public Vector2 Corner;
    public float Step;
    public int Width;
    public float[] Heights = [];

    public float GetHeight(float x, float z)
    {
        int depth = Heights.Length / Width;
        float gridX = Math.Clamp((x - Corner.X) / Step, 0, Width - 1);
        float gridZ = Math.Clamp((z - Corner.Y) / Step, 0, depth - 1);
        int left = Math.Min((int)gridX, Width - 2), near = Math.Min((int)gridZ, depth - 2);
        float partX = gridX - left, partZ = gridZ - near;
        int at = (near * Width) + left;
        float first = Heights[at] + ((Heights[at + 1] - Heights[at]) * partX);
        float second = Heights[at + Width] + ((Heights[at + Width + 1] - Heights[at + Width]) * partX);
        return first + ((second - first) * partZ);
    }

    public void Write(DataWriter into)
    {
        into.Write(Corner);
        into.Write(Step);
        into.Write(Width);
        into.WriteBlock<float>(Heights);
    }

    public static NavigationHeights Read(DataReader from)
    {
        var sheet = new NavigationHeights
        {
            Corner = from.Read<Vector2>(),
            Step = from.Read<float>(),
            Width = from.Read<int>(),
            Heights = from.ReadBlock<float>(),
        };
        if (sheet.Width < 2 || sheet.Heights.Length < sheet.Width * 2 || sheet.Heights.Length % sheet.Width != 0)
            throw new InvalidDataException("The heights of the navigation mesh don't form a grid.");
        return sheet;
    }
}

namespace KX.Utility;

/// <summary>The shape of a skill's area. The numbers are those of the scripts' tables.</summary>
[Exposed]
public enum AreaType
{
    AREA_CYLINDER = 1,
    AREA_CUBE = 2,
    AREA_SECTOR = 3,
    AREA_COUNT = 4,
    AREA_RECTANGLE = 5,
}

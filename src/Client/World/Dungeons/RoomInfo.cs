using Engine.Rendering;

namespace KX.Manager;

/// <summary>The size, doors and light maps of a dungeon room. Belongs on the prefab of every room.</summary>
public sealed class RoomInfo : Behaviour
{
    /// <summary>The size of the room along z, in grid cells.</summary>
    public int height;

    /// <summary>The size of the room along x, in grid cells.</summary>
    public int width;

    /// <summary>The row of the door in the west wall, counted from 1; -1 for none.</summary>
    public int westZ = -1;

    /// <summary>The row of the door in the east wall, counted from 1; -1 for none.</summary>
    public int eastZ = -1;

    /// <summary>The column of the door in the north wall, counted from 1; -1 for none.</summary>
    public int northX = -1;

    /// <summary>The column of the door in the south wall, counted from 1; -1 for none.</summary>
    public int southX = -1;

    /// <summary>The paths of the room's light maps: the textures with the colours.</summary>
    public string[] lightMapFars = [];

    /// <summary>The paths of the textures with the light's directions, in the order of <see cref="lightMapFars"/>. May be empty.</summary>
    public string[] lightMapNears = [];

    public RendererInfo[] rendererInfos = [];
    public List<bool> isBaked = [];

    /// <summary>The position of a renderer in the light maps of its room.</summary>
    [Record]
    public struct RendererInfo
    {
        public Renderer? renderer;
        public int lightmapIndex;
        public Vector4 lightmapOffsetScale;
    }

    /// <summary>Assigns the renderers to the room's light maps.</summary>
    /// <param name="offset">The index of the room's first light map among those of the scene.</param>
    public void ApplyLightMap(int offset)
    {
        foreach (var info in rendererInfos) BakedLight.Assign(info.renderer, offset + info.lightmapIndex, info.lightmapOffsetScale);
    }
}

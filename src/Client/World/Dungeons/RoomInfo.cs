using Engine.Rendering;

namespace KX.Manager;

/// <summary>The size, doors and light maps of a dungeon room. Belongs on the prefab of every room.</summary>
public sealed class RoomInfo : Behaviour
{
    /// <summary>The size in grid cells.</summary>
    public int height;
    public int width;

    /// <summary>The row of the door in each side wall, counted from 1; -1 for none.</summary>
    public int westZ = -1;
    public int eastZ = -1;

    /// <summary>The column of the door in the front and back wall, counted from 1; -1 for none.</summary>
    public int northX = -1;
    public int southX = -1;

    /// <summary>The paths of the room's light maps: the colours and, at the same indexes, the directions.</summary>
    public string[] lightMapFars = [];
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

    /// <summary>Assigns the renderers to the room's light maps, the first of which has the given index in the scene.</summary>
    public void ApplyLightMap(int offset)
    {
        foreach (var info in rendererInfos) BakedLight.Assign(info.renderer, offset + info.lightmapIndex, info.lightmapOffsetScale);
    }
}

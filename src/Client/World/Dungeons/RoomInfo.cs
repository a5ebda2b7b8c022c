using Engine.Rendering;

namespace KX.Manager;

/// <summary>Stands on every template of a room: how large it is, where its doors are, and how it is lit.</summary>
public sealed class RoomInfo : Behaviour
{
    /// <summary>The size in cells of the grid.</summary>
    public int height;
    public int width;

    /// <summary>The row of the door in each side wall, counted from 1; -1 for none.</summary>
    public int westZ = -1;
    public int eastZ = -1;

    /// <summary>The column of the door in the front and back wall, counted from 1; -1 for none.</summary>
    public int northX = -1;
    public int southX = -1;

    /// <summary>The paths of the baked light: what colour it has, and at the same places where it comes from.</summary>
    public string[] lightMapFars = [];
    public string[] lightMapNears = [];

    public RendererInfo[] rendererInfos = [];
    public List<bool> isBaked = [];

    /// <summary>Where a renderer lies in the light maps of its room.</summary>
    [Record]
    public struct RendererInfo
    {
        public Renderer? renderer;
        public int lightmapIndex;
        public Vector4 lightmapOffsetScale;
    }

    /// <summary>Points the renderers to the room's light maps, which begin at an index among those of the scene.</summary>
    public void ApplyLightMap(int offset)
    {
        foreach (var info in rendererInfos) BakedLight.Put(info.renderer, offset + info.lightmapIndex, info.lightmapOffsetScale);
    }
}

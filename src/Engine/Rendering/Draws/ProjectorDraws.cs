/*
 * Redraws opaque items once per projector that has a material: copies those its frustum may touch,
 * swaps in that material and passes them to the draw list.
 */
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws the opaque objects in the frustum of each projector again, with the projector's material (decals, blob shadows).</summary>
internal sealed class ProjectorDraws
{
    private static readonly PropertyId matrixId = "_Projector";

    /// <summary>
    /// Reused by all projectors and never shrunk; entries past the current count are stale.
    /// </summary>
    private DrawItem[] items = [];

    public void Draw(ReadOnlySpan<DrawItem> seen, DrawList list, PassTags tags)
    {
        for (int i = 0; i < Projector.All.Count; i++)
        {
            var projector = Projector.All[i];
            if (projector.Material.OrNull() is not { } material) continue;
            if (items.Length < seen.Length) items = new DrawItem[seen.Length];
            var matrix = projector.Matrix;
            var box = new Frustum(matrix);
            int count = 0;
            foreach (ref readonly var item in seen)
            {
                if (!item.Material || item.Queue > DrawSettings.LastSolidQueue || projector.IgnoredLayers.Contains(item.Layer)) continue;
                // Tests a sphere around the item's box: extents of (3, 4, 0) give radius 5.
                if (!box.Touches(RenderWorld.CenterOf(item.Slot), RenderWorld.ExtentsOf(item.Slot).Length())) continue;
                items[count] = item;
                items[count].Material = material;
                // A block with values that aren't per instance would split batches.
                items[count++].Block = null;
            }

            // Must precede the draw, as each projector overwrites this global.
            ShaderGlobals.SetMatrix(matrixId, matrix);
            list.Draw(items.AsSpan(0, count), new DrawSettings(tags, DrawOrder.Any));
        }
    }
}

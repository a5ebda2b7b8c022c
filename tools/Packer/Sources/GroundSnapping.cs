using Crafts.Landscape;

namespace Packer.Sources;

/// <summary>Places the objects of a scene on the terrain.</summary>
/// <param name="standing">The objects that are placed. All others keep their height.</param>
internal sealed class GroundSnapping(Ground ground, IReadOnlySet<StoredObject> standing)
{
    private static readonly StoredMember position = TypeModel.Of(typeof(Transform)).Find(nameof(Transform.LocalPosition))!;
    private static readonly StoredMember rotation = TypeModel.Of(typeof(Transform)).Find(nameof(Transform.LocalRotation))!;
    private static readonly StoredMember scale = TypeModel.Of(typeof(Transform)).Find(nameof(Transform.LocalScale))!;

    public void Settle(IEnumerable<StoredObject> objects) => Settle(objects, Matrix4x4.Identity);

    /// <summary>Sets the height of those objects and descendants that stand on the terrain.</summary>
    /// <param name="above">The world matrix of the parent. It may be rotated about y, but must be upright.</param>
    private void Settle(IEnumerable<StoredObject> objects, in Matrix4x4 above)
    {
        foreach (var item in objects)
        {
            var place = Get(item, position, Vector3.Zero);
            if (standing.Contains(item))
            {
                var world = Vector3.Transform(place, above);
                place.Y += (ground.HeightAt(new Vector2(world.X, world.Z)) - world.Y) / above.M22;
                item.Components[0].Values[position] = place;
            }

            Settle(item.Children, Matrix4x4.CreateScale(Get(item, scale, Vector3.One)) * Matrix4x4.CreateFromQuaternion(Get(item, rotation, Quaternion.Identity))
                * Matrix4x4.CreateTranslation(place) * above);
        }
    }

    private static T Get<T>(StoredObject item, StoredMember member, T otherwise) =>
        item.Components[0].Values.TryGetValue(member, out object? value) ? (T)value! : otherwise;
}

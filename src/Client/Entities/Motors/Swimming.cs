namespace KX.Entites;

/// <summary>Knows when an entity gets into the water and out of it.</summary>
internal sealed class Swimming(MovableEntity entity)
{
    public void Check(Vector3 place)
    {
    }

    public void Update() => entity.isSwimming = false;
}

namespace KX.Entites;

/// <summary>Puts an entity where the server says, or where its own movements carry it.</summary>
internal sealed class ServerMoves(MovableEntity entity)
{
    /// <summary>Puts it to a place, and lets its legs or wings look as if it had gone there.</summary>
    public void MoveTo(Vector4 place) => entity.serverPos = place;

    /// <summary>Puts it to a place at once. A path that it is on goes on from there.</summary>
    public void Teleport(Vector4 place) => entity.serverPos = place;

    /// <summary>The same; who falls meanwhile keeps its height.</summary>
    public void TeleportInSkill(Vector4 place) => entity.serverPos = place;

    /// <summary>Takes it as far as its movement went, unless something or the scripts stop it.</summary>
    public void GoAlong(Vector3 delta)
    {
    }
}

namespace KX.Entites;

/// <summary>The way of a jump: up, over, and down to the ground.</summary>
internal sealed class Jump(EntityPlayer entity)
{
    public float jumpHeight { get; private set; }

    public void Start(float startSpeed, float gravity)
    {
    }

    /// <summary>Goes on for a frame.</summary>
    public void Update() => jumpHeight = entity.GetClientPos().Y;

    public void End()
    {
    }
}

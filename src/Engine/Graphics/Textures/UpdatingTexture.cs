namespace Engine.Graphics;

/// <summary>A region of an <see cref="UpdatingTexture"/> that one pass of its material redraws.</summary>
/// <param name="Center">As fractions of the texture, from its upper left corner.</param>
/// <param name="Size">As fractions of the texture.</param>
/// <param name="Rotation">In degrees, counter-clockwise.</param>
public readonly record struct UpdateZone(Vector2 Center, Vector2 Size, float Rotation = 0, int Pass = 0);

/// <summary>A texture that each <see cref="Update"/> redraws from its previous state. The material reads that state as "_SelfTexture".</summary>
/// <remarks>Alternates between two textures (ping-pong buffers), since a shader can't read the texture into which it draws.</remarks>
public sealed class UpdatingTexture : EngineObject
{
    private static readonly PropertyId self = "_SelfTexture";
    private static readonly PropertyId placement = "_ZonePlacement";

    private static readonly UpdateZone whole = new(new Vector2(0.5f), Vector2.One);

    private readonly MaterialBlock values = new();
    private readonly CommandBuffer commands = new("Update");
    private RenderTexture before;

    public UpdatingTexture(RenderTextureDescription description, Material material)
    {
        Texture = new RenderTexture(description) { Wrap = TextureWrap.Repeat };
        before = new RenderTexture(description) { Wrap = TextureWrap.Repeat };
        Material = material;
    }

    /// <summary>The texture with the current state. Each update replaces it by another one.</summary>
    public RenderTexture Texture { get; private set; }

    public Material Material { get; set; }

    /// <summary>The regions to draw in an update, in order. The rest keeps its state. If empty, the first pass draws the whole texture.</summary>
    public List<UpdateZone> Zones { get; } = [];

    public override long MemoryEstimate => Texture.MemoryEstimate + before.MemoryEstimate;

    /// <summary>Fills the texture with one colour, as the state from which the next update starts.</summary>
    public void Initialize(Color color)
    {
        commands.Clear();
        commands.SetRenderTarget(Texture);
        commands.ClearTarget(false, true, color);
        GraphicsDevice.Run(commands);
    }

    public void Update()
    {
        (Texture, before) = (before, Texture);
        values.SetTexture(self, before);
        commands.Clear();
        if (Zones.Count > 0 && Zones[0] with { Pass = 0 } != whole) commands.Blit(before, Texture);
        commands.SetRenderTarget(Texture);
        commands.SetViewProjection(Matrix4x4.Identity, Matrix4x4.Identity);
        if (Zones.Count == 0) Draw(whole);
        foreach (var zone in Zones) Draw(zone);
        GraphicsDevice.Run(commands);
    }

    protected override void Release()
    {
        DestroyNow(Texture);
        DestroyNow(before);
    }

    private void Draw(in UpdateZone zone)
    {
        var size = new Vector3(zone.Size, 1);
        var place = new Vector3((zone.Center.X * 2) - 1, 1 - (zone.Center.Y * 2), 0);
        values.SetVector(placement, new Vector4(zone.Center.X, 1 - zone.Center.Y, zone.Size.X, zone.Size.Y));
        var turn = Matrix4x4.CreateRotationZ(zone.Rotation * Mathx.DegreesToRadians);
        commands.DrawMesh(BuiltInMeshes.Quad, Matrix4x4.CreateScale(size * new Vector3(2, 2, 1)) * turn * Matrix4x4.CreateTranslation(place), Material, 0, zone.Pass, values);
    }
}

/*
 * Stores 2D textures as a Head of settings followed by the pixel bytes, and supplies a
 * checkerboard as a placeholder. Decode creates the texture from the Head, sets its data and hands
 * it to GpuUploads; Fill later makes sure that it is ready on the GPU. Encode writes the same two
 * pieces in the same order.
 */
using Engine.Graphics;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of 2D textures, with their sampling settings.</summary>
internal sealed class TextureKind : AssetKind<Texture2D>
{
    /// <summary>A placeholder for missing textures: a checkerboard in a striking colour.</summary>
    public static Texture2D Missing => field ? field! : field = CreateChessboard();

    public override string Name => "texture";

    protected override Texture2D Decode(AssetData data)
    {
        // The head comes first because the constructor needs the size and format before the pixel
        // data can be set.
        var head = data.Reader.Read<Head>();
        var texture = new Texture2D(head.Width, head.Height, head.Format, head.HasMips, head.IsData)
        {
            IsReadable = head.IsReadable,
            Filter = head.Filter,
            Wrap = head.Wrap,
            Anisotropy = head.Anisotropy,
        };
        texture.SetData(data.Reader.ReadBytes());
        GpuUploads.Run(texture, static texture => texture.Ready());
        return texture;
    }

    /// <summary>Uploads the texture to the GPU if no background thread has done so. Without this, its first use would be slow.</summary>
    protected override void Fill(Texture2D texture, Texture2D decoded, AssetLinks links)
    {
        if (GraphicsDevice.IsReady) texture.Ready();
    }

    protected override void Encode(Texture2D texture, AssetWriter to)
    {
        to.Data.Write(new Head
        {
            Width = texture.Width,
            Height = texture.Height,
            Format = texture.Format,
            HasMips = texture.MipCount > 1,
            IsData = texture.IsData,
            IsReadable = texture.IsReadable,
            Filter = texture.Filter,
            Wrap = texture.Wrap,
            Anisotropy = (byte)texture.Anisotropy,
        });
        to.Data.WriteBytes(texture.Data);
    }

    /// <summary>
    /// Makes a new texture for each call, whereas Missing hands out a shared one.
    /// </summary>
    protected override Texture2D CreateStandIn() => CreateChessboard();

    private static Texture2D CreateChessboard()
    {
        // Point filtering keeps the four pixels as sharp squares when the texture is enlarged;
        // blending would blur them into each other.
        var texture = new Texture2D(2, 2) { Name = "Missing", Filter = TextureFilter.Point };
        var (bright, dark) = (new Color32(255, 0, 150), new Color32(0, 0, 0));
        // Equal colours lie on the diagonals: bright, dark in one row and dark, bright in the
        // other.
        texture.SetPixels([bright, dark, dark, bright]);
        return texture;
    }

    /// <summary>
    /// Read and written as one value, so reordering, adding or retyping a field changes the stored
    /// format and makes existing textures unreadable.
    /// </summary>
    private struct Head
    {
        public int Width;
        public int Height;
        public TextureFormat Format;
        public TextureFilter Filter;
        public TextureWrap Wrap;
        public byte Anisotropy;
        public bool HasMips;
        public bool IsData;
        public bool IsReadable;
    }
}

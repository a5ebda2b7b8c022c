using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A 2D texture, loaded or created in code. Its first row is at the bottom.</summary>
/// <remarks>Changes take effect at the next draw. The pixels also stay in main memory while the texture is <see cref="IsReadable"/>.</remarks>
[Exposed]
public sealed class Texture2D : Texture
{
    private readonly byte[]?[] levels;
    private readonly FormatInfo info;
    private int firstChangedRow;
    private int lastChangedRow = -1;
    private bool changed;

    /// <summary>Creates a texture with a size in pixels.</summary>
    /// <param name="isData">Whether the texture contains data instead of colours (normals, heights, masks), which is not converted from sRGB.</param>
    public Texture2D(int width, int height, TextureFormat format = TextureFormat.Rgba8, bool mips = false, bool isData = false)
    {
        if (width < 1 || height < 1) throw new ArgumentOutOfRangeException(nameof(width), $"A texture of {width} x {height} pixels can't be created.");
        Width = width;
        Height = height;
        Format = format;
        IsData = isData;
        info = FormatTable.Of(format);
        MipCount = mips ? 1 + BitOperations.Log2((uint)Math.Max(width, height)) : 1;
        levels = new byte[]?[MipCount];
    }

    public static Texture2D White => white = white.OrNull() ?? Plain("White", new Color32(255, 255, 255), isData: true);

    public static Texture2D Black => black = black.OrNull() ?? Plain("Black", new Color32(0, 0, 0), isData: true);

    public static Texture2D Grey => grey = grey.OrNull() ?? Plain("Grey", new Color32(128, 128, 128));

    public static Texture2D Clear => clear = clear.OrNull() ?? Plain("Clear", new Color32(0, 0, 0, 0), isData: true);

    /// <summary>A normal map of a flat surface.</summary>
    public static Texture2D FlatNormal => flatNormal = flatNormal.OrNull() ?? Plain("Flat normal", new Color32(128, 128, 255), isData: true);

    private static Texture2D? white, black, grey, clear, flatNormal;

    public bool IsData { get; }

    /// <summary>Whether the pixels stay in main memory after the upload, so that code can read them.</summary>
    public bool IsReadable { get; set; } = true;

    public override long MemoryEstimate
    {
        get
        {
            long bytes = 0;
            for (int mip = 0; mip < MipCount; mip++)
                bytes += info.SizeOf(Math.Max(1, Width >> mip), Math.Max(1, Height >> mip)) + (levels[mip]?.Length ?? 0);
            return bytes;
        }
    }

    /// <summary>The pixels of the largest mipmap level, row by row from the bottom; empty after the upload if the texture isn't readable.</summary>
    public ReadOnlySpan<byte> Data => levels[0];

    // ---- Writing ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Sets the bytes of a mipmap level in the texture's format. If only level 0 is set, the others are generated, except in compressed formats.
    /// </summary>
    public void SetData(ReadOnlySpan<byte> bytes, int mip = 0)
    {
        int size = info.SizeOf(Math.Max(1, Width >> mip), Math.Max(1, Height >> mip));
        if (bytes.Length != size) throw new ArgumentException($"Level {mip} of {this} takes {size} bytes, not {bytes.Length}.");
        bytes.CopyTo(levels[mip] ??= new byte[size]);
        MarkRows(0, Height - 1);
    }

    /// <summary>Sets all pixels of a texture in <see cref="TextureFormat.Rgba8"/>.</summary>
    public void SetPixels(ReadOnlySpan<Color32> pixels) => SetData(MemoryMarshal.AsBytes(pixels));

    /// <summary>Writes a rectangular region, like a glyph into a font atlas. Throws for an uploaded texture that isn't readable.</summary>
    /// <param name="x">The left edge of the region.</param>
    /// <param name="y">The lower edge of the region.</param>
    public void SetData(int x, int y, int width, int height, ReadOnlySpan<byte> bytes)
    {
        if (x < 0 || y < 0 || x + width > Width || y + height > Height) throw new ArgumentException($"The block lies outside {this}.");
        if (levels[0] is null && Handle is not null && !IsReadable) throw new InvalidOperationException($"{this} isn't readable, so parts of it can't be changed after its upload.");
        var all = Writable();
        int row = width * info.Bytes;
        for (int i = 0; i < height; i++)
            bytes.Slice(i * row, row).CopyTo(all.AsSpan((((y + i) * Width) + x) * info.Bytes, row));
        MarkRows(y, y + height - 1);
    }

    public void SetPixel(int x, int y, Color color)
    {
        var pixel = (Color32)color;
        ReadOnlySpan<byte> bytes = [pixel.R, pixel.G, pixel.B, pixel.A];
        if (Format is TextureFormat.R16F) bytes = BitConverter.GetBytes((Half)color.R);
        SetData(x, y, 1, 1, bytes[..info.Bytes]);
    }

    // ---- Reading ---------------------------------------------------------------------------------------------

    /// <summary>Returns a pixel of a readable texture with 8 bits per channel, and transparent black for others. Coordinates are clamped.</summary>
    [Exposed]
    public Color GetPixel(int x, int y)
    {
        if (levels[0] is not { } all || info.Type != PixelType.UnsignedByte || info.IsCompressed) return Color.Clear;
        int at = ((Math.Clamp(y, 0, Height - 1) * Width) + Math.Clamp(x, 0, Width - 1)) * info.Bytes;
        return info.Bytes switch
        {
            4 => new Color32(all[at], all[at + 1], all[at + 2], all[at + 3]),
            3 => new Color32(all[at], all[at + 1], all[at + 2]),
            2 => new Color32(all[at], all[at + 1], 0),
            _ => new Color32(all[at], 0, 0),
        };
    }

    /// <summary>Decodes a PNG, JPEG or WebP file; returns null if it is invalid or too large.</summary>
    /// <param name="isData">Whether it contains data like normals, which isn't converted from sRGB.</param>
    public static Texture2D? Decode(ReadOnlySpan<byte> file, string name = "", bool mips = false, bool isData = false) =>
        ImageFile.Decode(file, name, mips, isData);

    public byte[] EncodePng() => ImageFile.EncodePng(this);

    /// <summary>Reads back the content of a render target. Blocks until the GPU has finished drawing into it.</summary>
    /// <param name="x">The left edge of the region to read, which has the size of this texture.</param>
    /// <param name="y">The lower edge of the region.</param>
    public void ReadFrom(RenderTexture source, int x = 0, int y = 0) => Read(source.ReadyFramebuffer(), x, y);

    /// <summary>Reads back a region of the window that has the size of this texture. Must be called before the frame is presented.</summary>
    /// <param name="x">The left edge of the region.</param>
    /// <param name="y">The lower edge of the region.</param>
    public void ReadFromScreen(int x = 0, int y = 0) => Read(0, x, y);

    // ---- Upload and download ---------------------------------------------------------------------------------

    private protected override bool CanSkipMips => MipCount > 1 && !IsData;

    private protected override void Prepare()
    {
        if (Handle is null)
        {
            CreateHandle(TextureTarget.Texture2D);
            GraphicsDevice.Gl.TextureStorage2D(Handle!.Name, (uint)MipCount, (SizedInternalFormat)info.Internal(!IsData), (uint)Width, (uint)Height);
            if (levels[0] is not null) MarkRows(0, Height - 1);
        }

        if (changed) Upload(Handle.Name);
    }

    private void Upload(uint name)
    {
        var gl = GraphicsDevice.Gl;
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        for (int mip = 0; mip < MipCount; mip++)
        {
            if (levels[mip] is not { } bytes) continue;
            uint width = (uint)Math.Max(1, Width >> mip), height = (uint)Math.Max(1, Height >> mip);
            if (info.IsCompressed)
            {
                gl.CompressedTextureSubImage2D(name, mip, 0, 0, width, height, info.Internal(!IsData), (ReadOnlySpan<byte>)bytes);
                continue;
            }

            int first = mip == 0 ? firstChangedRow : 0;
            uint rows = mip == 0 ? (uint)(lastChangedRow - firstChangedRow + 1) : height;
            gl.TextureSubImage2D(name, mip, 0, first, width, rows, info.Layout, info.Type, in bytes[first * (int)width * info.Bytes]);
        }

        if (MipCount > 1 && levels[1] is null && !info.IsCompressed) GenerateMipmaps(name);
        if (!IsReadable) Array.Clear(levels);
        changed = false;
        lastChangedRow = -1;
    }

    private void GenerateMipmaps(uint name)
    {
        var gl = GraphicsDevice.Gl;
        if (info.Type != PixelType.UnsignedByte)
        {
            gl.GenerateTextureMipmap(name);
            return;
        }

        byte[] bytes = levels[0]!;
        for (int mip = 1; mip < MipCount; mip++)
        {
            bytes = MipmapGenerator.Halve(bytes, Math.Max(1, Width >> (mip - 1)), Math.Max(1, Height >> (mip - 1)), info.Bytes, isColor: !IsData && info.Plain != info.Encoded);
            gl.TextureSubImage2D(name, mip, 0, 0, (uint)Math.Max(1, Width >> mip), (uint)Math.Max(1, Height >> mip), info.Layout, info.Type, in bytes[0]);
        }
    }

    private void Read(uint framebuffer, int x, int y)
    {
        var gl = GraphicsDevice.Gl;
        var all = Writable();
        RenderState.BindReadFramebuffer(framebuffer);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        gl.ReadPixels(x, y, (uint)Width, (uint)Height, info.Layout, info.Type, out all[0]);
        MarkRows(0, Height - 1);
    }

    private byte[] Writable()
    {
        if (info.IsCompressed) throw new InvalidOperationException($"{this} is compressed, so parts of it can't be changed.");
        return levels[0] ??= new byte[info.SizeOf(Width, Height)];
    }

    private void MarkRows(int first, int last)
    {
        firstChangedRow = changed ? Math.Min(firstChangedRow, first) : first;
        lastChangedRow = Math.Max(lastChangedRow, last);
        changed = true;
    }

    private static Texture2D Plain(string name, Color32 color, bool isData = false)
    {
        var texture = new Texture2D(1, 1, isData: isData) { Name = name, Filter = TextureFilter.Point };
        texture.SetPixels([color]);
        return texture;
    }
}

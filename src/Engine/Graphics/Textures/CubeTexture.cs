/*
 * Holds the bytes of the faces in memory until Prepare sends them to the device. SetFace only
 * stores a copy and marks the texture as changed; Prepare allocates the storage on its first run,
 * uploads the faces that were set since the last upload and then drops the copies.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A cube map: six square images around a point, which shaders read by direction.</summary>
public sealed class CubeTexture : Texture
{
    private readonly byte[]?[] faces = new byte[]?[6];
    private readonly FormatInfo info;
    private bool changed;

    public CubeTexture(int size, TextureFormat format = TextureFormat.Rgba8, bool mips = false)
    {
        Width = Height = size;
        Format = format;
        info = FormatTable.Of(format);
        // A size of 256 gives 1 + 8 = 9 levels, down to a single pixel.
        MipCount = mips ? 1 + BitOperations.Log2((uint)size) : 1;
        Wrap = TextureWrap.Clamp;
    }

    /// <summary>
    /// A full mip chain adds about a third, hence the factor 4/3; without mips it is 3/3.
    /// </summary>
    public override long MemoryEstimate => 6L * info.SizeOf(Width, Height) * (MipCount > 1 ? 4 : 3) / 3;

    /// <summary>Sets the pixels of a face (0 to 5: +x, -x, +y, -y, +z, -z) in the texture's format.</summary>
    public void SetFace(int face, ReadOnlySpan<byte> bytes)
    {
        if (bytes.Length != info.SizeOf(Width, Height)) throw new ArgumentException($"A face of {this} takes {info.SizeOf(Width, Height)} bytes, not {bytes.Length}.");
        faces[face] = bytes.ToArray();
        changed = true;
    }

    private protected override void Prepare()
    {
        var gl = GraphicsDevice.Gl;
        if (Handle is null)
        {
            CreateHandle(TextureTarget.TextureCubeMap);
            gl.TextureStorage2D(Handle!.Name, (uint)MipCount, (SizedInternalFormat)info.Encoded, (uint)Width, (uint)Height);
        }

        if (!changed) return;
        changed = false;
        // Rows are tightly packed. With OpenGL's default alignment of 4, three-byte pixels at an
        // odd width would be read with padding that isn't there.
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        for (int face = 0; face < 6; face++)
        {
            // A face that wasn't set since the last upload keeps its content on the device.
            if (faces[face] is not { } bytes) continue;
            if (info.IsCompressed) gl.CompressedTextureSubImage3D(Handle.Name, 0, 0, 0, face, (uint)Width, (uint)Height, 1, info.Encoded, (ReadOnlySpan<byte>)bytes);
            else gl.TextureSubImage3D(Handle.Name, 0, 0, 0, face, (uint)Width, (uint)Height, 1, info.Layout, info.Type, in bytes[0]);
        }

        // The smaller levels are derived from level 0, so this has to follow the uploads.
        if (MipCount > 1) gl.GenerateTextureMipmap(Handle.Name);
        Array.Clear(faces);
    }
}

/*
 * Supplies the texture name to bind for a shader slot that has none of its own. Get checks for
 * shadow and cube slots first, so the slot's default name counts only for the others. The shadow
 * map and the cube are created on first use and then shared by all slots.
 */
namespace Engine.Graphics;

/// <summary>Default textures for shader properties without a texture.</summary>
internal static class DefaultTextures
{
    private static RenderTexture? lit;
    private static CubeTexture? cube;

    public static uint Get(in ResourceSlot slot)
    {
        if (slot.IsShadow) return GetUnshadowedMap();
        if (slot.IsCube) return (cube = cube.OrNull() ?? CreateCube()).Ready();
        Texture texture = slot.Default switch
        {
            "black" => Texture2D.Black,
            "grey" => Texture2D.Grey,
            "clear" => Texture2D.Clear,
            "normal" => Texture2D.FlatNormal,
            _ => Texture2D.White,
        };
        return texture.Ready();
    }

    /// <summary>Returns a shadow map without any shadow.</summary>
    private static uint GetUnshadowedMap()
    {
        if (!lit)
        {
            lit = new RenderTexture(1, 1, TextureFormat.ShadowMap) { Name = "Lit" };
            // Depth 1 is the far end of the range, so a usual less-or-equal comparison finds
            // nothing in front of the receiver.
            float farthest = 1;
            GraphicsDevice.Gl.ClearTexImage(lit.DrawnName, 0, Silk.NET.OpenGL.PixelFormat.DepthComponent, Silk.NET.OpenGL.PixelType.Float, in farthest);
        }

        return lit.Ready();
    }

    private static CubeTexture CreateCube()
    {
        var made = new CubeTexture(1) { Name = "Black" };
        // One opaque black RGBA pixel for each face.
        for (int face = 0; face < 6; face++) made.SetFace(face, [0, 0, 0, 255]);
        return made;
    }
}

using Engine.Graphics;
using Engine.Rendering;

namespace KX.Utility;

/// <summary>
/// A progress bar in the world: an image that is shown from its left edge up to the fill amount. One unit is one pixel of the image.
/// </summary>
public sealed class CSFillSprite : Behaviour
{
    private MeshRenderer? mMeshRenderer;
    private Mesh? mesh;

    /// <summary>The material of the bar. Without it, nothing is drawn.</summary>
    public Material? mat;

    [Stored] private Texture? mPicture;
    [Stored] private float mFillCount;
    [Stored] private Color mColor = Color.White;

    public Texture? Picture { get => mPicture; set => Change(ref mPicture, value); }

    /// <summary>The visible fraction of the image, from 0 to 1.</summary>
    public float fillAmount { get => mFillCount; set => Change(ref mFillCount, Math.Clamp(value, 0, 1)); }

    public Color Color { get => mColor; set => Change(ref mColor, value); }

    public void Fill()
    {
        if (!mat || !mPicture) return;
        if (!mMeshRenderer) mMeshRenderer = GameObject.GetOrAddComponent<MeshRenderer>();
        if (!mesh) mesh = new Mesh { Name = "Bar" };
        float width = mPicture!.Width * mFillCount, height = mPicture.Height;
        var color = (Color32)mColor;
        mesh!.Vertices = [default, new(0, height, 0), new(width, height, 0), new(width, 0, 0)];
        mesh.Uvs = [default, new(0, 1), new(mFillCount, 1), new(mFillCount, 0)];
        mesh.Colors = [color, color, color, color];
        if (mesh.Indices.Length == 0) mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        mat!.MainTexture = mPicture;
        (mMeshRenderer!.Mesh, mMeshRenderer.SharedMaterial) = (mesh, mat);
    }

    protected override void OnFirstFrame() => Fill();

    protected override void OnDestroy()
    {
        if (mesh) Destroy(mesh);
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Fill();
    }
}

using Engine.Animation;
using Engine.UI;

namespace KX.Utility;

/// <summary>Lets a text vanish from its first letter on.</summary>
public class TextBurning : MeshEffect
{
    /// <summary>Nothing is gone yet.</summary>
    private const float Whole = -0.01f;

    /// <summary>The part that is gone; all of it from 1 on.</summary>
    [Runtime] public float progress = Whole;

    /// <summary>How many such texts would vanish in a second.</summary>
    public float speed = 1;

    private bool burning;

    [CalledByClips] public void PlayBurning() => (progress, burning) = (Whole, true);

    public override void ModifyMesh(UIMesh mesh)
    {
        var vertices = mesh.Vertices;
        for (int i = 0; i < vertices.Length; i++)
            if (progress >= (float)i / vertices.Length) vertices[i].Color = vertices[i].Color with { A = 0 };
    }

    protected override void OnFrame()
    {
        if (!burning) return;
        progress += Time.DeltaTime * speed;
        burning = progress <= 1;
        MarkDirty();
    }

    protected override void OnDisable()
    {
        (progress, burning) = (Whole, false);
        base.OnDisable();
    }
}

using Engine.Animation;
using Engine.UI;

namespace KX.Utility;

/// <summary>A text effect that hides the letters one after the other, started by an animation event.</summary>
public class TextBurning : MeshEffect
{
    /// <summary>The progress at which no letter is hidden yet.</summary>
    private const float NothingHidden = -0.01f;

    /// <summary>The hidden fraction of the text. From 1 on, all of it is hidden.</summary>
    [Runtime] public float progress = NothingHidden;

    /// <summary>The fraction of the text that is hidden per second.</summary>
    public float speed = 1;

    private bool burning;

    [CalledByClips] public void PlayBurning() => (progress, burning) = (NothingHidden, true);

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
        (progress, burning) = (NothingHidden, false);
        base.OnDisable();
    }
}

using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Takes a mesh through a row of colours once.</summary>
public class ColorCurveController : Behaviour
{
    public string colorString = "_TintColor";

    /// <summary>Seconds that the whole row takes.</summary>
    public float constTime = 1;
    public Gradient colorlerp = new();

    private Material? mat;
    private PropertyId colorId;
    private float time;

    protected override void OnAdded() => (mat, colorId) = (GetComponent<MeshRenderer>().OrNull()?.Material, colorString);

    protected override void OnEnable()
    {
        time = 0;
        Show();
    }

    protected override void OnFrame()
    {
        if (time > constTime) return;
        time += Time.DeltaTime;
        Show();
    }

    private void Show()
    {
        if (mat) mat.SetColor(colorId, colorlerp.Evaluate(constTime > 0 ? time / constTime : 1));
    }
}

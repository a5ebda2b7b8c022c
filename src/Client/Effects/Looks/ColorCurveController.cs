using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Animates the colour of a mesh by a gradient, once each time it is enabled.</summary>
public class ColorCurveController : Behaviour
{
    public string colorString = "_TintColor";

    /// <summary>The duration of the colour animation in seconds.</summary>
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

using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Passes the direction of a light to the water material of its object.</summary>
public class WaterReflect : Behaviour
{
    private static readonly PropertyId directionId = "_WaterLightDir";

    public Transform? waterLight;
    public Material? waterMaterial;

    public bool inited { get; private set; }

    public void Init() => inited = true;

    protected override void OnFirstFrame() => waterMaterial = GetComponent<Renderer>().OrNull()?.SharedMaterial;

    protected override void OnFrame()
    {
        if (waterLight && waterMaterial) waterMaterial!.SetVector(directionId, new Vector4(waterLight!.Forward, 0));
    }
}

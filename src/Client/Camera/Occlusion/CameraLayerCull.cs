using Engine.Rendering;
using KX.Const;
using KX.Core;

namespace KX.Game;

/// <summary>Limits the view distance of a camera to 150 metres, for all layers but the sky.</summary>
public class CameraLayerCull : View
{
    public const float DEFAULT_DISTANCE = 150;

    /// <summary>The <see cref="groundDynamic"/> while the hero flies high, in metres.</summary>
    public const float DYNAMIC_HIGH_LAYER = 150;
    public const float DYNAMIC_LOW_LAYER = 75;

    /// <summary>The view distance for moving objects on the ground, in metres. Only stored: nothing reads it.</summary>
    public float groundDynamic { get; private set; } = DYNAMIC_LOW_LAYER;

    public override string[] messages => ["FLY_ENTER_HIGH_LAYER", "FLY_LEAVE_HIGH_LAYER"];

    public override void OnMessage(IMessage message) =>
        groundDynamic = message.name == "FLY_ENTER_HIGH_LAYER" ? DYNAMIC_HIGH_LAYER : DYNAMIC_LOW_LAYER;

    protected override void OnFirstFrame()
    {
        if (GetComponent<Camera>() is not { } camera) return;
        for (int layer = 0; layer < GameObject.LayerCount; layer++)
            if (camera.CullingMask.Contains(layer) && layer != LayerDefine.LAYER_SKYBOX) camera.CullDistances[layer] = DEFAULT_DISTANCE;
    }
}

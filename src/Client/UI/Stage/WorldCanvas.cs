using Engine.Rendering;
using Engine.UI;
using KX.Utility;

namespace KX.Manager;

/// <summary>The canvas for what floats in the world, and the way from a place there to the screen.</summary>
internal sealed class WorldCanvas
{
    private Canvas? canvas;
    private float lastFieldOfView;
    private float lastSize;
    private bool isHidden;

    /// <summary>Takes a place in the world to the place on the root canvas that covers it on the screen, before the division by w.</summary>
    public Matrix4x4 ToInterface { get; private set; } = Matrix4x4.Identity;

    /// <summary>Hidden by name, it stays so until it is shown again.</summary>
    public bool IsHidden
    {
        get => isHidden;
        set
        {
            isHidden = value;
            if (canvas) canvas.GameObject.SetActive(!value);
        }
    }

    /// <summary>Gives the canvas. It is made when it is first asked for, and outlives the scenes.</summary>
    public Canvas Get(Camera? seenBy, Func<Canvas> make)
    {
        if (!canvas)
        {
            canvas = make();
            // It has no scale yet.
            lastFieldOfView = 0;
        }

        if (!canvas!.Camera) canvas.Camera = seenBy;
        return canvas;
    }

    /// <summary>Follows both cameras, once a frame.</summary>
    /// <param name="deep">Shows the world.</param>
    /// <param name="flat">Shows the interface.</param>
    /// <param name="root">The root canvas.</param>
    public void Follow(Camera? deep, Camera? flat, Canvas root)
    {
        if (!deep || !flat) return;
        ToInterface = deep.GetWayTo(flat);
        Scale(deep.FieldOfView, flat.OrthographicSize, root.Transform.LocalScale.Z);
    }

    /// <summary>Gives what floats in the world one size on the screen, whatever the world's camera does.</summary>
    private void Scale(float fieldOfView, float size, float rootScale)
    {
        if (!canvas || (Mathx.Approximately(fieldOfView, lastFieldOfView) && Mathx.Approximately(size, lastSize))) return;
        (lastFieldOfView, lastSize) = (fieldOfView, size);
        canvas.GameObject.SetActive(!isHidden);
        canvas.Transform.LocalScale = new Vector3(rootScale * MathF.Tan(fieldOfView * Mathx.DegreesToRadians / 2) / size);
    }
}

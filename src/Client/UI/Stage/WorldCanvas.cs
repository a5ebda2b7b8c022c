using Engine.Rendering;
using Engine.UI;
using KX.Utility;

namespace KX.Manager;

/// <summary>The canvas for interface elements in the world, such as name plates, and the transformation from the world to the interface.</summary>
internal sealed class WorldCanvas
{
    private Canvas? canvas;
    private (float FieldOfView, float Size, float RootScale) fitted;
    private bool isHidden;

    /// <summary>Converts a world position to that of an interface element at the same point of the screen. Divide the result by its w.</summary>
    public Matrix4x4 WorldToInterface { get; private set; } = Matrix4x4.Identity;

    /// <summary>Whether the canvas is hidden. Also applies to a canvas that is created later.</summary>
    public bool IsHidden
    {
        get => isHidden;
        set
        {
            isHidden = value;
            if (canvas) canvas.GameObject.SetActive(!value);
        }
    }

    /// <summary>Returns the canvas for interface elements in the world, and creates it if there is none.</summary>
    /// <param name="seenBy">The camera for pointer input and the resolution of text, if the canvas has none yet.</param>
    /// <param name="make">Finds or creates the canvas.</param>
    public Canvas Get(Camera? seenBy, Func<Canvas> make)
    {
        if (!canvas)
        {
            canvas = make();
            // The new canvas has no scale yet.
            fitted = default;
        }

        if (!canvas!.Camera) canvas.Camera = seenBy;
        return canvas;
    }

    /// <summary>Updates <see cref="WorldToInterface"/> and the scale of the canvas. Called once a frame.</summary>
    /// <param name="worldCamera">The camera that renders the world.</param>
    /// <param name="interfaceCamera">The camera that renders the interface.</param>
    /// <param name="root">The root canvas.</param>
    public void Update(Camera? worldCamera, Camera? interfaceCamera, Canvas root)
    {
        if (!worldCamera || !interfaceCamera) return;
        WorldToInterface = worldCamera.GetReprojectionTo(interfaceCamera);
        Scale(worldCamera.FieldOfView, interfaceCamera.OrthographicSize, root.Transform.LocalScale.Z);
    }

    /// <summary>Scales the canvas so that its elements have the same size on the screen with every field of view.</summary>
    /// <param name="fieldOfView">The vertical field of view of the world camera, in degrees.</param>
    /// <param name="size">Half the height of the area that the interface camera shows.</param>
    /// <param name="rootScale">The scale of the root canvas.</param>
    private void Scale(float fieldOfView, float size, float rootScale)
    {
        if (!canvas || (Mathx.Approximately(fieldOfView, fitted.FieldOfView) && Mathx.Approximately(size, fitted.Size) && Mathx.Approximately(rootScale, fitted.RootScale))) return;
        fitted = (fieldOfView, size, rootScale);
        canvas.GameObject.SetActive(!isHidden);
        canvas.Transform.LocalScale = new Vector3(rootScale * MathF.Tan(fieldOfView * Mathx.DegreesToRadians / 2) / size);
    }
}
